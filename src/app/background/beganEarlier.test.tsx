import { act, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { keepForm, keptForms } from '@/leads/keptForms'
import { fetchFullLead } from '@/leads/leadData'
import type { Root } from '../root'
import BeganEarlier from './beganEarlier'

vi.mock('@/leads/leadData', async (original) => ({ ...(await original()), fetchFullLead: vi.fn() }))

const refused = (code: string) => () => Promise.reject(Object.assign(new Error(code), { code }))

test.each([
  [
    "is planned on with an adviser's client, who is in no list yet",
    async () => withLeadDefaults({ id: 'ola' }),
    true,
    true,
  ],
  ['goes with a client who is no longer hers', refused('permission-denied'), false, false],
  ['waits for the next page without a connection', refused('unavailable'), false, true],
])('an appointment that the phone has broken off %s', async (_, read, isOpened, isKept) => {
  vi.mocked(fetchFullLead).mockImplementation(read)
  keepForm('ewa', 'meeting:ola', { form: { notes: 'Po 16' } })
  const setIsMeetingModalOpen = vi.fn()
  const root = {
    ...{ user: { uid: 'ewa', email: 'ewa@x.pl' }, leads: [], areAllLeadsHere: true, isOnline: false },
    ...{ setNewMeeting: vi.fn(), setSelectedLeadId: vi.fn(), setIsMeetingModalOpen },
  } as unknown as Root
  await act(async () => render(<BeganEarlier root={root} />))
  expect(setIsMeetingModalOpen.mock.calls).toEqual(isOpened ? [[true]] : [])
  expect(keptForms('ewa')).toEqual(isKept ? ['meeting:ola'] : [])
})
