import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'expert in business communication for an insurance agency',
    answer: {
      formal:
        'Temat: Potwierdzenie spotkania\n\nSzanowny Panie,\n\npotwierdzam nasze spotkanie w sprawie ubezpieczenia OC. Proszę o informację, czy termin jest aktualny.\n\nZ poważaniem',
      casual:
        'Temat: Nasze spotkanie\n\nCześć,\n\nwidzimy się w sprawie OC. Daj znać, czy termin pasuje.\n\nPozdrawiam',
    },
  },
] satisfies CannedAnswer[]
