import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Anna Příkladná',
    needs: 'Ochrana rodiny po narození dítěte',
    note: 'Nechala číslo na webu. Prosí o zavolání po 16:00.',
  },
  contacted: {
    name: 'Marek Testovací',
    needs: 'Zajištění hypotéky',
    note: 'Hypotéka na 25 let. Chce porovnat dvě varianty.',
    nextStep: 'Probrat zaslanou nabídku',
  },
  booked: {
    name: 'Kateřina Vzorová',
    needs: 'Ochrana příjmu v nemoci',
    note: 'Podniká. Rozhodne se s manželem.',
    nextStep: 'Provést analýzu potřeb',
  },
  insured: {
    name: 'Petr Cvičný',
    needs: 'Životní pojištění pro sebe a manželku',
    note: 'S pojistkou je spokojen. Na jaře probrat pojištění domu.',
    product: 'Ochrana rodiny',
  },
} satisfies SampleStories
