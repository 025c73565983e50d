import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import user from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { adviserFrom } from '@/app/derived/useAdviserOf'
import { withLeadDefaults } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { Adviser } from '@/core/records/user'
import { createMeetingPoll } from '@/secretariat/meetingPolls'
import { PollForm } from './PollForm'

vi.mock('@/secretariat/meetingPolls')
vi.mock('@/ui/aiToast')

const adviser = (name: string) => ({ bossUid: name, bossEmail: `${name}@kelvo.example`, bossName: name }) as Delegation
const person = (uid: string): Adviser => ({
  uid,
  email: `${uid}@kelvo.example`,
  name: uid,
  language: uid === 'jan' ? 'cz' : 'pl',
})
const client = (id: string, agentUid: string) =>
  withLeadDefaults({ id, name: `Klient ${id}`, agentUid, agentEmail: `${agentUid}@kelvo.example` })

test.each([
  ['whoever was chosen before', [person('ola'), person('jan')], 'cz'],
  ['also before the list of her colleagues is here', [], 'pl'],
])("a client's hour goes to his adviser, %s", async (_, colleagues, language) => {
  render(
    <PollForm
      user={{ uid: 'ewa', email: 'ewa@kelvo.example', name: 'Ewa' }}
      orgId="biuro"
      leads={[client('Lis', 'jan'), client('Kot', 'stranger')]}
      bosses={[adviser('ola'), adviser('jan')]}
      adviserOf={adviserFrom(person('ewa'), colleagues)}
      ownerUid=""
      freeSlotsOf={() => []}
      obstacleFor={() => null}
      onClose={() => {}}
    />,
  )
  const owner = () => screen.getByRole('combobox', { name: 'Czyje to spotkanie' })
  const pick = (name: string) => user.type(screen.getByRole('combobox', { name: /^Klient/ }), `${name}{Enter}`)
  expect(owner().textContent).toContain('moje')
  await pick('Kot')
  expect(owner().textContent).toContain('moje')
  await pick('Lis')
  expect(owner().textContent).toContain('jan')
  expect(owner()).toHaveProperty('disabled', true)

  fireEvent.change(screen.getByRole('textbox', { name: 'Czego dotyczy spotkanie' }), { target: { value: 'OC' } })
  fireEvent.change(screen.getByRole('textbox', { name: 'adres e-mail 1' }), { target: { value: 'lis@poczta.pl' } })
  fireEvent.click(screen.getByRole('button', { name: 'Zapisz zapytanie' }))
  await waitFor(() =>
    expect(createMeetingPoll).toHaveBeenCalledWith(
      expect.anything(),
      expect.objectContaining({ ownerUid: 'jan', ownerEmail: 'jan@kelvo.example', leadId: 'Lis', language }),
    ),
  )
})
