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
    phrase: 'analitykiem wywiadu gospodarczego',
    answer: {
      found: true,
      confidenceScore: 8,
      identityVerification: 'Właścicielka rodzinnej piekarni.',
      financialStatus: 'Stabilna mała firma z własnym lokalem.',
      lifestyle: 'Przedsiębiorczyni',
      facts: ['Piekarnia działa od 1994 roku.'],
      strategy: 'Zapytaj, kto zastąpi Panią w piekarni podczas choroby.',
      crmUpdate: { companyName: 'Piekarnia Rogalik', nip: '7770001234', exactAddress: 'Rynek 1, Poznań' },
    },
  },
  {
    phrase: 'Znajdź w internecie aktualne dane polskiej firmy',
    answer: {
      name: 'Piekarnia Rogalik',
      address: 'Rynek 1, 61-772 Poznań',
      phone: '61 852 00 00',
      email: '',
      website: 'rogalik.example',
      desc: 'piekarnia',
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
