import { expect, test } from 'vitest'
import { normalizujDokumentApk } from '@/core/needs/needsDocument'
import { addCatalogue, inLanguage } from '@/core/texts/text'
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
    'Ocena potencjału: 7',
    'Pozostałe dane',
    'isDemo: Nie',
  ])
})

test('policies, facts, calls and consents have a section each, in words', () => {
  const policy = {
    ...{ id: 'p', insurer: 'Zorza', policyCategory: 'motor', premium: '900', paymentFrequency: 'annual' },
    ...{ commissionPercent: '12', ratesAtSale: { groupCommissionPercent: 15 } },
    ...{ members: [{ name: 'Ewa Żółć', relation: 'córka', isMain: false }] },
  }
  const calls = [{ id: 'c', leadId: 'l', timestamp: '2026-02-03T09:00:00Z', outcome: 'odebral', dayOfWeek: 2 }]
  const lifeProfile = { facts: [{ id: 'f', label: 'Dom', data: { when: '2027-04' } }], updatedAt: '2026' }
  expect(printed({ activePolicy: policy, calls, lifeProfile, consents: [], nowe: { pole: true } })).toEqual([
    'Polisy',
    '- Ubezpieczyciel: Zorza; Rodzaj: Komunikacja; Składka roczna: 900; Płatność: Rocznie lub jednorazowo\n    Ubezpieczeni: (Imię i nazwisko: Ewa Żółć; Relacja: córka)',
    'Sytuacja życiowa',
    '- Opis: Dom; Kiedy: 2027-04',
    'Połączenia',
    '- Czas: 3.02.2026, 10:00:00; Wynik: Odebrał',
    'nowe',
    '- pole: Tak',
  ])
})

test('a field is called by what it means in its record, and what says nothing about him is left out', () => {
  const claims = [{ id: 'z', date: '2026-05-01', type: 'Uraz', amount: '800', status: 'wyplacona', zrodlo: 'pomocnik' }]
  const policy = {
    ...{
      id: 'p',
      isCompleted: true,
      zPaneluKlienta: true,
      idZPanelu: 'x77',
      paymentMethod: 'card',
      lastReview: '2026',
    },
    ...{ activeSince: '2026-02-01', members: ['Jan', { name: 'Ewa', isMain: true, claims }] },
    owuOdczyt: { kiedy: '2026-01-02', produkt: 'Ochrona', dodatki: [{ name: 'Szpital', sum: '', dailyRate: '200' }] },
  }
  const meetings = [{ id: 'm', date: '2026-03-01', user: 'ewa@biuro.pl', confirmed: true, color: 'red', oppKey: 'k' }]
  expect(printed({ policies: [policy], meetings, infoRodo: { kiedy: '2026-01-01', sposob: 'ustnie' } })).toEqual([
    'Polisy',
    [
      '- Sposób Płatności: Karta Kredytowa; Aktywna od: 2026-02-01; Wpisana przez klienta w panelu: Tak',
      'Ubezpieczeni: Jan, (Imię i nazwisko: Ewa; Szkody i wypłaty: (Data zdarzenia: 2026-05-01; Co się stało: Uraz; Kwota: 800; Stan: Wypłacona))',
      'Odczytane z dokumentu: (Data: 2026-01-02; Produkt: Ochrona; Umowy dodatkowe: (Nazwa: Szpital; Stawka za dzień (zł): 200))',
    ].join('\n    '),
    'Spotkania i zadania',
    '- Data: 2026-03-01; Potwierdzone: Tak',
    'Informacja o przetwarzaniu danych',
    '- Kiedy: 2026-01-01; Sposób: Ustnie',
  ])
})

test('internal, empty and nested fields make no section', () => {
  expect(printed({ isPinned: true, aiSummaryDate: '2026', meetings: [{}], job: null, message: '' })).toEqual([])
  const ofAgent = { price: 50, settlementType: 'split', splitPercent: 30 }
  expect(printed({ ...ofAgent, beforeListing: ofAgent, secretariatMode: 'private' })).toEqual([])
})

test('a needs analysis and a claim hold no codes', () => {
  const dane = {
    ...{ forma: 'spotkanie', klient: { imieNazwisko: 'Ola' }, agent: { status: 'multiagencja' }, decyzja: 'przyjal' },
    ...{ ryzyka: ['zycie.smierc'], okres: 'rok', budzet: 'do200', rekomendacja: { obejmuje: ['zycie.smierc'] } },
  }
  const { dane: document } = normalizujDokumentApk(dane)
  const claim = {
    ...{ rodzaj: 'firma', status: 'reklamacja', kwoty: { zadana: 0, wyplacona: 4200, waluta: 'PLN' } },
    terminy: [{ rodzaj: 'reklamacja_30', data: '2027-01-05' }],
    zdarzenia: [
      { typ: 'wyplata', kiedy: '2026-03-02T09:00:00Z', meta: { kwota: 4200 } },
      { typ: 'status', kiedy: '2026-02-02T09:00:00Z', meta: { status: 'decyzja' } },
    ],
    polisy: [{ produkt: 'Dom Plus' }, { produkt: 'Na życie', wybrana: true }],
    ...{ tryb: 'agent', trybPowod: 'Agent towarzystwa' },
  }
  const text = printed({
    needsAnalyses: [{ dane: document, wersja: 1, createdBy: 'ewa@biuro.pl', wysylki: [{ niepewna: true }] }],
    claims: [claim],
    geocodeStatus: 'ok',
  }).join('\n')
  expect(text).toContain('Życie i rodzina: Śmierć (zabezpieczenie rodziny, kredytu)')
  expect(text).toMatch(/- Klient: Ola;.*\n {4}Wersja: 1/)
  expect(text).toContain('Wypłacono: 4200')
  expect(text).toMatch(/2\.02\.2026.*Decyzja.*2\.03\.2026.*4200/)
  expect(text).toContain('Polisy: (Produkt: Na życie)')
  expect(text).not.toMatch(/niepewna|zycie\.|spotkanie;|do200|przyjal|reklamacja_30|wyplata|geocode|tryb|ewa@/)
})

test('what holds no more, or not yet, says so', () => {
  const registeredAt = '2026-03-01'
  const consents = [
    { channel: 'papier', content: 'Przetwarzanie danych', registeredAt },
    { channel: 'telefon', content: 'Oferty SMS-em', allowsWriting: true, registeredAt },
  ]
  const zgodaKontakt = { zgoda: false, data: '2026-05-05' }
  const lines = printed({ consents, zgodaKontakt, analizaSzkic: { form: { decyzja: 'przyjal' } } })
  expect(lines.filter((line) => line.includes('Wycofana'))).toEqual([expect.stringContaining('Oferty SMS-em')])
  expect(lines.filter((line) => line.includes('Szkic, jeszcze niezatwierdzony'))).toHaveLength(1)
})

test("the client's copy is in his adviser's language, and the screen stays in its own", () => {
  addCatalogue('cz', { './gdpr.json': { 'pdf.fields.name': 'Jméno' }, './common.json': { withColon: '{{label}}:' } })
  const written = inLanguage('cz', () => printed({ name: 'Jan', status: 'Nowy' }))
  expect([written[1], printed({ name: 'Jan' })[1]]).toEqual(['Jméno: Jan', 'Imię i nazwisko / nazwa: Jan'])
})
