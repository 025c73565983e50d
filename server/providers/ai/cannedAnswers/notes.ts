import type { CannedAnswer } from '../../standIns'

export default [
  { phrase: 'Jesteś inteligentnym asystentem CRM', answer: { intent: 'none', leadStatus: 'none', events: [] } },
  { phrase: 'fakty z życia klienta', answer: { facts: [] } },
  { phrase: 'TEKST DO POPRAWY', answer: '' },
  { phrase: 'Wyodrębniasz zadania z luźnych notatek', answer: { status: 'ignore', events: [] } },
  {
    phrase: 'Jesteś doświadczonym menedżerem sprzedaży',
    answer: {
      score: 7,
      temperature: '🔥 Gorący, czeka na ofertę',
      urgency: null,
      cross_sell: ['Ubezpieczenie mieszkania'],
      opener: 'Dzień dobry, wracam z ofertą, o której rozmawialiśmy.',
      avoid: 'Nie zaczynaj od ceny.',
      psychology: 'Porównuje, zanim zdecyduje. Zależy mu na bezpieczeństwie rodziny.',
      obstacle: 'Nie widział jeszcze wyliczenia składki.',
      next_move: 'Wyślij dziś dwa warianty oferty.',
      behavior: 'Odpowiada szybko i woli telefon. Przekona go konkretna oferta.',
      draft_sms: 'Dzień dobry, oferta jest gotowa. Kiedy mogę zadzwonić? Pozdrawiam',
    },
  },
] satisfies CannedAnswer[]
