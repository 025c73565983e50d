import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anna Voorbeeld',
    needs: 'Gezin beschermen na een geboorte',
    note: 'Liet haar nummer achter op de site. Bellen na 16.00 uur.',
  },
  contacted: {
    name: 'Mark Proef',
    needs: 'Hypotheek afdekken',
    note: 'Hypotheek van 25 jaar. Wil twee varianten vergelijken.',
    nextStep: 'De offerte bespreken',
  },
  booked: {
    name: 'Karin Model',
    needs: 'Inkomen beschermen bij ziekte',
    note: 'Is zelfstandige. Beslist samen met haar man.',
    nextStep: 'Behoefteanalyse maken',
  },
  insured: {
    name: 'Pieter Oefening',
    needs: 'Levensverzekering voor hem en zijn vrouw',
    note: 'Tevreden met de polis. In het voorjaar de woonverzekering bespreken.',
    product: 'Gezinsbescherming',
  },
} satisfies SampleStories
