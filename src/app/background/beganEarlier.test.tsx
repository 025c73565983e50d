import { act, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { forgetForms, keepForm, keptForms } from '@/platform/keptForms'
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

test('nothing opens over her work when the clients of a further adviser come', async () => {
  const lead = withLeadDefaults({ id: 'ola' })
  const setIsMeetingModalOpen = vi.fn()
  const root = {
    ...{ user: { uid: 'ewa', email: 'ewa@x.pl' }, leads: [lead], isOnline: false },
    ...{ setNewMeeting: vi.fn(), setSelectedLeadId: vi.fn(), setIsMeetingModalOpen },
  }
  const pageWith = (areAllLeadsHere: boolean) => <BeganEarlier root={{ ...root, areAllLeadsHere } as unknown as Root} />
  forgetForms('ewa')
  const { rerender } = render(pageWith(true))
  keepForm('ewa', 'meeting:ola', { form: { notes: 'Po 16' } })
  for (const areHere of [false, true]) await act(async () => rerender(pageWith(areHere)))
  expect(setIsMeetingModalOpen).not.toHaveBeenCalled()
})
