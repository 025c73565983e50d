import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anna Esempio',
    needs: 'Tutela della famiglia dopo una nascita',
    note: 'Ha lasciato il numero sul sito. Richiamare dopo le 16:00.',
  },
  contacted: {
    name: 'Marco Prova',
    needs: 'Protezione del mutuo',
    note: 'Mutuo di 25 anni. Vuole confrontare due soluzioni.',
    nextStep: 'Discutere il preventivo inviato',
  },
  booked: {
    name: 'Caterina Modello',
    needs: 'Tutela del reddito in caso di malattia',
    note: 'Lavora in proprio. Deciderà con il marito.',
    nextStep: 'Fare l’analisi dei bisogni',
  },
  insured: {
    name: 'Pietro Campione',
    needs: 'Polizza vita per sé e per la moglie',
    note: 'Soddisfatto della polizza. In primavera parlare della polizza casa.',
    product: 'Tutela famiglia',
  },
} satisfies SampleStories
