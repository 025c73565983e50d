import { expect, test } from 'vitest'
import { widgetFeed, type WidgetItem } from './widgetFeed'

const wednesday = new Date('2026-12-23T10:00:00Z')
const sources = { todayItems: [], meetings: [], notes: [], email: 'ewa@example.com', language: 'pl' }
const feedOf = (meetings: WidgetItem[]) => widgetFeed({ ...sources, meetings }, wednesday)

test.each<[WidgetItem, object]>([
  [
    { time: '14:30', endTime: '16:00' },
    { start: 14.5, end: 16 },
  ],
  [{}, { start: 9, end: 10, title: 'Wydarzenie' }],
  [
    { time: '14:00', endTime: '08:00' },
    { start: 14, end: 15 },
  ],
  [
    { topic: 'Oferta', leadName: 'Jan Bąk' },
    { title: 'Oferta — Jan Bąk', color: '#4338ca' },
  ],
  [
    { isGlobalEvent: true, notes: ' Urząd ', title: 'Inne' },
    { title: 'Urząd', color: '#0f766e' },
  ],
  [
    { isGlobalEvent: true, topic: 'Zadanie', color: '#111111' },
    { title: 'Wydarzenie', color: '#111111' },
  ],
])('%o is drawn as %o', (item, event) => {
  expect(feedOf([{ ...item, date: '2026-12-22' }]).days['2026-12-22'].events).toMatchObject([event])
})

test('half a year of days, holidays first, and the busy days of this week', () => {
  const { days, week } = feedOf([
    { date: '2026-12-25' },
    { date: '2026-12-21', completed: true },
    { date: '2026-12-28' },
  ])

  expect(Object.keys(days)).toHaveLength(183)
  expect(days['2026-12-25']).toMatchObject({
    label: 'piątek, 25 grudnia',
    events: [{ isHoliday: true, end: 0 }, { start: 9 }],
  })
  expect(days['2027-01-01'].events).toMatchObject([{ isHoliday: true }])
  expect(week).toEqual(['2026-12-25'])
})

test('the own pinned checklist shows its first four items', () => {
  const items = [...'abcdef'].map((text) => ({ text, completed: text === 'b' }))
  const note = { title: '', content: '', color: '', isChecklist: true, isPinned: true, items }
  const notes = [
    { ...note, id: 'foreign', user: 'jan@example.com' },
    { ...note, id: 'own', user: sources.email },
  ]

  expect(widgetFeed({ ...sources, notes }, wednesday).pinnedNote).toEqual({
    id: 'own',
    title: 'Notatka',
    preview: '○ a\n✓ b\n○ c\n○ d',
  })
})
