import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anna Sample',
    needs: 'Family cover after the birth of a child',
    note: 'Left her number on the website. Asks for a call after 4 pm.',
  },
  contacted: {
    name: 'Mark Tester',
    needs: 'Mortgage protection',
    note: 'A 25-year mortgage. Wants to compare two options.',
    nextStep: 'Go through the quote',
  },
  booked: {
    name: 'Kate Example',
    needs: 'Income protection in case of illness',
    note: 'Runs her own business. Will decide with her husband.',
    nextStep: 'Carry out the needs analysis',
  },
  insured: {
    name: 'Peter Practice',
    needs: 'Life cover for himself and his wife',
    note: 'Happy with the policy. Bring up home insurance in spring.',
    product: 'Family cover',
  },
} satisfies SampleStories
