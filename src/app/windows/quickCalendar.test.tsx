import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { emptyQuickCalendar } from '@/leads/emptyForms'
import { handleQuickCalendarSubmit } from '@/leads/meetings/saveMeeting'
import { keptForms } from '@/platform/keptForms'
import { endPage, signInAs } from '@/platform/fakeDevice'
import type { Root } from '../root'
import QuickCalendar from './quickCalendar'

vi.mock('@/platform/dictation')
vi.mock('@/leads/meetings/saveMeeting', async (original) => ({
  ...(await original()),
  handleQuickCalendarSubmit: vi.fn(),
}))

test.each([
  ['whoever stands in', 'Ewa@x.pl', true, true],
  ['whoever stood in', 'ewa@x.pl', false, false],
  ['another colleague', 'jan@x.pl', true, false],
])("whether a client's appointment with his adviser is moved by %s", (_, supporterEmail, isSupportActive, mayMove) => {
  const root = {
    user: { uid: 'ewa', email: 'ewa@x.pl', orgId: 'biuro' },
    quickCalendarData: {
      ...emptyQuickCalendar,
      type: 'client',
      leadId: 'sobol',
      meetingId: 'm1',
      user: 'anna@x.pl',
      date: '2099-03-02',
      time: '12:00',
    },
    leads: [{ id: 'sobol', agentEmail: 'anna@x.pl', isSupportActive, supporterEmail }],
    allUsersDisplayList: [],
    crmUsers: [],
    myAssistants: [],
    takenTime: [],
    canEditCalendarEntry: () => false,
    ownerEmailForNewRecords: () => 'ewa@x.pl',
    getDisplayName: (email: string) => email,
  } as unknown as Root
  render(<QuickCalendar root={root} />)

  expect(screen.queryByRole('button', { name: 'Zapisz Zmiany' }) !== null).toBe(mayMove)
  expect(screen.getByRole<HTMLInputElement>('textbox', { name: 'Od' }).matches(':disabled')).toBe(!mayMove)
})

test('a half-typed entry is there again when the phone has ended the page, until it is stored or left', async () => {
  const root = {
    user: { uid: 'ewa', email: 'ewa@x.pl', orgId: 'biuro' },
    leads: [],
    allUsersDisplayList: [],
    crmUsers: [],
    myAssistants: [],
    takenTime: [],
    canEditCalendarEntry: () => true,
    getDisplayName: (email: string) => email,
    setIsQuickCalendarModalOpen: vi.fn(),
  }
  const field = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: /Opis/ })
  const press = (name: string) => act(async () => fireEvent.click(screen.getByRole('button', { name })))
  function open(date = '2099-03-02', owner = 'ewa@x.pl') {
    endPage()
    const form = { quickCalendarData: { ...emptyQuickCalendar, date }, ownerEmailForNewRecords: () => owner }
    render(<QuickCalendar root={{ ...root, ...form } as unknown as Root} />)
    return field().value
  }

  signInAs('ewa')
  open()
  fireEvent.change(field(), { target: { value: 'Narada' } })
  expect([open('2099-03-03'), open('2099-03-02', 'anna@x.pl'), open()]).toEqual(['', '', 'Narada'])

  await press('Dodaj do grafiku')
  expect(keptForms('ewa')).toHaveLength(1)
  vi.mocked(handleQuickCalendarSubmit).mockImplementationOnce(async (deps) => deps.setIsQuickCalendarModalOpen(false))
  await press('Dodaj do grafiku')
  expect(root.setIsQuickCalendarModalOpen).toHaveBeenCalledWith(false)
  cleanup()
  expect(keptForms('ewa')).toEqual([])
})

test('what an assistant is planning for an adviser stays his when he ends her access', async () => {
  const root = {
    user: { uid: 'ewa', email: 'ewa@x.pl', orgId: 'biuro' },
    quickCalendarData: { ...emptyQuickCalendar, date: '2099-03-04' },
    ...{ leads: [], allUsersDisplayList: [], crmUsers: [], myAssistants: [], takenTime: [] },
    canEditCalendarEntry: () => true,
    getDisplayName: (email: string) => email,
  }
  const ownedBy = (owner: string) => (
    <QuickCalendar root={{ ...root, ownerEmailForNewRecords: () => owner } as unknown as Root} />
  )
  const { rerender } = render(ownedBy('anna@x.pl'))
  fireEvent.change(screen.getByRole('textbox', { name: /Opis/ }), { target: { value: 'Narada' } })
  rerender(ownedBy('ewa@x.pl'))
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Dodaj do grafiku' })))
  const [planner] = vi.mocked(handleQuickCalendarSubmit).mock.lastCall!
  expect(planner.ownerEmailForNewRecords('calendar')).toBe('anna@x.pl')
})
