import { act, render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { forgetForms, keepForm, keptForms } from '@/platform/keptForms'
import { emptyQuickCalendar } from '@/leads/emptyForms'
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

const day = { date: '2099-03-02', time: '10:00' }
const reminders = { reminderMinutes: 0, reminderMinutes2: 0 }
const stored = { id: 'narada', ...day, ...reminders, notes: 'Narada', user: 'ewa@x.pl' }

test.each([
  ['opens again, also where a colleague has planned the same', {}, { ...stored, user: 'jan@x.pl' }, true],
  ['does not come back once it is stored', {}, stored, false],
  ['opens again with what is changed in it', { eventId: 'narada' }, { ...stored, notes: 'Nar' }, true],
  ['does not come back once its changes are stored', { eventId: 'narada' }, stored, false],
  ['does not come back once it is deleted', { eventId: 'narada' }, null, false],
])('an item of the calendar that the phone has broken off %s', async (_, edited, item, isOpened) => {
  const opened = { ...emptyQuickCalendar, ...day, ...edited, user: 'ewa@x.pl' }
  forgetForms('ewa')
  keepForm('ewa', 'entry:x', { opened, form: { ...opened, content: 'Narada' } })
  const root = {
    ...{ user: { uid: 'ewa', email: 'ewa@x.pl' }, leads: [], isOnline: false, areAllLeadsHere: true },
    ...{ globalEvents: item ? [item] : [], setQuickCalendarData: vi.fn(), setIsQuickCalendarModalOpen: vi.fn() },
  }
  const pageWith = (areEntriesHere: boolean) => <BeganEarlier root={{ ...root, areEntriesHere } as unknown as Root} />
  const { rerender } = render(pageWith(false))
  expect(keptForms('ewa')).toEqual(['entry:x'])
  await act(async () => rerender(pageWith(true)))
  expect(root.setQuickCalendarData.mock.calls).toEqual(isOpened ? [[opened]] : [])
  expect(keptForms('ewa')).toEqual(isOpened ? ['entry:x'] : [])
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
