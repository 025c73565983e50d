import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'Przepisz cały tekst widoczny na zdjęciach',
    answer:
      'Modrzew Ubezpieczenia. Polisa NNW Rodzina nr 2026/77. Ubezpieczony: Jan Kos. Suma ubezpieczenia: 60 000 zł. Składka roczna: 480 zł.',
  },
  {
    phrase: 'doświadczonym analitykiem polis ubezpieczeniowych',
    answer: {
      isPolicy: true,
      policyCategory: 'accident',
      insurer: 'Modrzew Ubezpieczenia',
      product: 'NNW Rodzina',
      number: '2026/77',
      startDate: '2026-03-01',
      endDate: '2027-02-28',
      premium: '480',
      paymentFrequency: 'annual',
      sumInsured: '60000',
      scope: 'Uszczerbek na zdrowiu — 60 000 zł\nZłamania — 2 000 zł',
      insuredNames: ['Jan Kos'],
      riders: [{ name: 'Pobyt w szpitalu', sum: '', dailyRate: '100' }],
    },
  },
] satisfies CannedAnswer[]
