/*
 * Slovak wording for the four sample leads, a plain object without logic that `satisfies` holds to
 * the shape shared by the languages.
 */
import type { SampleStories } from '../sampleClient'

/**
 * The keys are the same in each language and must not be translated; only the values are text for
 * the reader.
 */
export default {
  fresh: {
    name: 'Anna Príkladná',
    needs: 'Ochrana rodiny po narodení dieťaťa',
    note: 'Nechala číslo na webe. Prosí o telefonát po 16:00.',
  },
  contacted: {
    name: 'Marek Testovací',
    needs: 'Zabezpečenie hypotéky',
    note: 'Hypotéka na 25 rokov. Chce porovnať dva varianty.',
    nextStep: 'Prebrať zaslanú ponuku',
  },
  booked: {
    name: 'Katarína Vzorová',
    needs: 'Ochrana príjmu pri chorobe',
    note: 'Podniká. Rozhodne sa s manželom.',
    nextStep: 'Urobiť analýzu potrieb',
  },
  insured: {
    name: 'Peter Cvičný',
    needs: 'Životné poistenie pre seba a manželku',
    note: 'S poistkou je spokojný. Na jar prebrať poistenie domu.',
    product: 'Ochrana rodiny',
  },
} satisfies SampleStories
