import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'Jesteś detektywem KELVO',
    answer: {
      report:
        '## 🏢 Firma\n- Prowadzi rodzinną piekarnię od 1994 roku [1].\n## 🎯 Wskazówki do rozmowy\nZapytaj o ubezpieczenie lokalu i pracowników.',
      score: 72,
      reliability: 'ŚREDNIA',
    },
  },
  {
    phrase: 'TARCZA KELVO',
    answer: {
      verdict: 'SPAM',
      riskScore: 7,
      owner: 'Call center',
      activityType: 'Telemarketing',
      reportsCount: '14',
      summary: 'Numer zgłaszano jako nachalną sprzedaż fotowoltaiki. Nie warto oddzwaniać.',
    },
  },
] satisfies CannedAnswer[]
