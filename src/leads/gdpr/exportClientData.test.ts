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

test('policies, facts, calls and consents have a section each, in words', () => {
  const policy = {
    ...{ id: 'p', insurer: 'Zorza', policyCategory: 'motor', premium: '900', paymentFrequency: 'annual' },
    ...{ commissionPercent: '12', members: [{ name: 'Ewa Żółć', relation: 'córka', isMain: false }] },
  }
  const calls = [{ id: 'c', leadId: 'l', timestamp: '2026-02-03T09:00:00Z', outcome: 'odebral', dayOfWeek: 2 }]
  const lifeProfile = { facts: [{ id: 'f', label: 'Dom', data: { when: '2027-04' } }], updatedAt: '2026' }
  expect(printed({ activePolicy: policy, calls, lifeProfile, consents: [], nowe: { pole: true } })).toEqual([
    'Polisy',
    '- Ubezpieczyciel: Zorza; Rodzaj: Komunikacja; Składka roczna: 900; Płatność: Rocznie lub jednorazowo; Ubezpieczeni: Imię i nazwisko: Ewa Żółć; Relacja: córka',
    'Sytuacja życiowa',
    '- Opis: Dom; Kiedy: 2027-04',
    'Połączenia',
    '- Czas: 3.02.2026, 10:00:00; Wynik: odebral',
    'nowe',
    '- pole: Tak',
  ])
})

test('internal, empty and nested fields make no section', () => {
  expect(printed({ isPinned: true, aiSummaryDate: '2026', meetings: [{}], job: null, message: '' })).toEqual([])
})
