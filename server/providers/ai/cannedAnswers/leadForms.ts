import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'Odczytaj dane z wizytówki',
    answer: {
      isCard: true,
      clientType: 'Osoba',
      name: 'Marta Zielińska',
      company: 'Studio Kreska',
      position: 'Architekt',
      phone: '+48 512 340 981',
      email: 'marta@kreska.example',
      address: 'Długa 3, 31-147 Kraków',
      website: 'kreska.example',
    },
  },
  {
    phrase: 'automatem do wypełniania formularzy CRM',
    answer: { name: 'Tomasz Wrona', job: 'Kierowca', age: '42', product: 'Życie', premium: '200', clientType: 'Osoba' },
  },
] satisfies CannedAnswer[]
