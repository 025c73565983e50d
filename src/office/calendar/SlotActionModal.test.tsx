import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { updateLeadMeetings } from '@/leads/meetings/updateLeadMeetings'
import { setAiToast } from '@/ui/aiToast'
import { SlotActionModal } from './SlotActionModal'

vi.mock('@/leads/meetings/updateLeadMeetings')
vi.mock('@/ui/aiToast')

async function bookMeeting(date: string) {
  const ala = { uid: 'ala', email: 'ala@kelvo.example', name: 'Ala' }
  render(
    <SlotActionModal
      user={ala}
      orgId="biuro"
      date={date}
      time="09:00"
      leads={[withLeadDefaults({ id: 'jan', name: 'Jan Sobol', agentEmail: ala.email })]}
      owners={[]}
      obstacleFor={() => null}
      people={new Map()}
      onClose={() => {}}
      onNewClient={() => {}}
    />,
  )
  await user.click(screen.getByRole('button', { name: /Spotkanie z klientem/ }))
  // What is typed next goes into the first field.
  await user.keyboard('Jan{Enter}')
  fireEvent.click(screen.getByRole('button', { name: 'Zapisz' }))
}

test('no meeting with a client is booked for an hour that has gone by', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await bookMeeting('2026-01-05')

  const message = expect.stringContaining('już minął')
  await waitFor(() => expect(setAiToast).toHaveBeenCalledWith({ type: 'error', message }))
  expect(updateLeadMeetings).not.toHaveBeenCalled()
})

test('a meeting rings as long before as the card says', async () => {
  await bookMeeting('2043-01-05')

  await waitFor(() => expect(updateLeadMeetings).toHaveBeenCalledOnce())
  const change = vi.mocked(updateLeadMeetings).mock.calls[0][2]
  expect(change([], withLeadDefaults({ id: 'jan' }))).toMatchObject({ meetings: [{ reminderMinutes: 15 }] })
})
