import { expect, test } from 'vitest'
import { clientDataParagraphs } from './exportClientData'

const printed = (data: Record<string, unknown>) =>
  clientDataParagraphs(data)
    .slice(2)
    .map(({ text }) => text)

test('basic fields in their order, the history oldest first, the analysis, and the rest by its own names', () => {
  const history = [
    { date: '2026-02-03T09:00:00Z', user: 'ewa@biuro.pl', content: 'Oferta', deleted: true },
    { content: 'Bez daty' },
  ]
  const aiSummary = { score: 7, urgency: 0, cross_sell: ['OC'] }
  expect(printed({ leadScore: 0, birthdate: '', name: 'Jan', history, aiSummary, isDemo: false })).toEqual([
    'Dane podstawowe',
    'Imię i nazwisko / nazwa: Jan',
    'Ocena potencjału: 0',
    'Historia kontaktów',
    '- : Bez daty',
    '- 3.02.2026, 10:00:00 (ewa@biuro.pl): Oferta',
    'Analiza AI',
    'score: 7',
    'Pozostałe dane',
    'isDemo: false',
  ])
})

test('internal, empty and nested fields make no section', () => {
  expect(printed({ isPinned: true, aiSummaryDate: '2026', meetings: [{}], job: null, message: '' })).toEqual([])
})
