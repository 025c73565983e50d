import { expect, test } from 'vitest'
import { msPerDay } from '@/core/time/days'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { leadHealthScore } from './leadHealthScore'
import { recentNotesDigest, summarizePortfolio } from './summarizePortfolio'

const now = new Date('2026-03-20T10:00:00Z')
const ago = (days: number) => new Date(now.getTime() - days * msPerDay).toISOString()
const note = (content: string, days = 0): HistoryEntry => ({ id: content, type: 'note', content, date: ago(days) })
const ids = (entries: { lead: Lead }[]) => entries.map(({ lead }) => lead.id)

test.each<[string, HistoryEntry[], string, number]>([
  ['no history', [], 'Nowy', 4],
  ['no history, but a meeting', [], 'Umówiony', 5],
  ['one unanswered call', [note('Nie odebrał')], 'Nowy', 3],
  ['three in one entry', [note('nie odebrał, nie odbiera, niedostępny')], 'Nowy', 1],
  ['two promises to call back', [note('Oddzwoni'), note('sam się ozwie')], 'Spotkanie odbyte', 9],
  ['three postponements', [note('odłożył, nie teraz, za miesiąc')], 'Nowy', 3],
  ['moved once and wants an e-mail', [note('Przesunięte. Mailem proszę, na email')], 'Nowy', 3],
  ['14 days of silence', [note('Rozmowa', 14)], 'Nowy', 5],
  ['15 days of silence', [note('Rozmowa', 15)], 'Nowy', 4],
  ['two contacts in over a month', [note('Druga'), note('Pierwsza', 31)], 'Nowy', 3],
  ['three contacts in over a month', [note('a', 31), note('b'), note('c')], 'Nowy', 5],
  ['everything at once', [note('nie odebrał, nie odbiera, nie teraz, inny termin', 40)], 'Nowy', 0],
])('the health of a lead with %s', (_case, history, status, score) => {
  expect(leadHealthScore({ history, status }, now).score).toBe(score)
})

test('leads are ranked and sorted into the alerts', () => {
  const moved = note('Zmieniono status na Umówiony.', 40)
  const summary = summarizePortfolio(
    [
      { id: 'untouched' },
      { id: 'hot', history: [note('Oddzwoni', 1)] },
      { id: 'planned', history: [note('Oddzwoni', 1)], meetings: [{ id: 'm', date: '2026-03-20' }] },
      { id: 'stuck', status: 'Umówiony', history: [moved, note('a', 30), note('b', 25)] },
      { id: 'cold', history: [note('nie odebrał, nie odbiera')] },
      { id: 'closed', status: 'Archiwum' },
      { id: 'sample', isDemo: true, history: [note('Oddzwoni', 1)] },
    ],
    now,
  )
  expect(summary).toMatchObject({ total: 5, hotCount: 2, warmCount: 2, coldCount: 1, avgScore: 5.2, hasAlerts: true })
  expect(summary.priorities.map(({ lead, priority }) => [lead.id, priority])).toEqual([
    ['hot', 104],
    ['stuck', 100.5],
    ['planned', 96],
    ['untouched', 51],
  ])
  expect([summary.hotNoStep, summary.noContact, summary.stuck, summary.untouched].map(ids)).toEqual([
    ['hot'],
    ['untouched', 'stuck'],
    ['stuck'],
    ['untouched'],
  ])
})

test('the lists are cut, and an empty portfolio raises nothing', () => {
  const many = summarizePortfolio(
    Array.from({ length: 12 }, (_, id) => ({ id: `${id}` })),
    now,
  )
  expect([many.priorities, many.noContact, many.untouched].map((list) => list.length)).toEqual([7, 8, 5])
  expect(summarizePortfolio([], now)).toMatchObject({ total: 0, avgScore: 0, hasAlerts: false })
})

test.each<[Partial<Lead>, number]>([
  [{ status: 'signed', history: [note('a', 6)] }, 1],
  [{ status: 'signed', history: [note('a', 7)] }, 0],
  [{ status: 'Polisa sprzedana', soldAt: ago(6) }, 1],
  [{ status: 'Polisa sprzedana', soldAt: ago(8), history: [note('a')] }, 0],
  [{ status: 'Kontakt', soldAt: ago(1), history: [note('a')] }, 0],
])('%j counts as %i policies of this week', (lead, count) => {
  expect(summarizePortfolio([{ id: 'a', ...lead }], now).signedLastWeek).toBe(count)
})

test('the digest has the newest notes that say something', () => {
  const deleted = { ...note('Notatka o kimś innym'), deleted: true }
  const history = [
    note('Pyta o ofertę ', 15),
    note('Dodano dokument: a.pdf'),
    note('krótko'),
    deleted,
    note('Chce się spotkać', 1),
  ]
  expect(recentNotesDigest({ history })).toBe('[19.03.2026] Chce się spotkać\n[5.03.2026] Pyta o ofertę')
})
