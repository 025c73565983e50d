/*
 * Polish wording for four sample leads, one for each stage from a fresh enquiry to an insured
 * client; `satisfies` checks the object against `SampleStories` while the export keeps its own
 * inferred type.
 */
import type { SampleStories } from '../sampleClient'

/**
 * `nextStep` stands only on the two leads in progress and `product` only on the insured one;
 * `fresh` has neither.
 */
export default {
  fresh: {
    name: 'Anna Przykładowa',
    needs: 'Ochrona rodziny po narodzinach dziecka',
    note: 'Zostawiła numer na stronie. Prosi o telefon po 16:00.',
  },
  contacted: {
    name: 'Marek Testowy',
    needs: 'Zabezpieczenie kredytu hipotecznego',
    note: 'Kredyt na 25 lat. Chce porównać dwa warianty.',
    nextStep: 'Omówić wysłaną ofertę',
  },
  booked: {
    name: 'Katarzyna Wzorcowa',
    needs: 'Ochrona dochodu na wypadek choroby',
    note: 'Prowadzi własną firmę. Decyzję podejmie z mężem.',
    nextStep: 'Przeprowadzić analizę potrzeb',
  },
  insured: {
    name: 'Piotr Szkoleniowy',
    needs: 'Polisa na życie dla siebie i żony',
    note: 'Zadowolony z polisy. Wiosną wrócić do ubezpieczenia domu.',
    product: 'Ochrona rodziny',
  },
} satisfies SampleStories
