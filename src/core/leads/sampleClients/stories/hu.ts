import type { SampleStories } from '../sampleClient'

export default {
  fresh: {
    name: 'Példa Anna',
    needs: 'A család védelme gyermekszületés után',
    note: 'A honlapon adta meg a számát. 16 óra után kér hívást.',
  },
  contacted: {
    name: 'Teszt Márk',
    needs: 'Lakáshitel fedezete',
    note: '25 éves hitel. Két változatot hasonlítana össze.',
    nextStep: 'Az ajánlat megbeszélése',
  },
  booked: {
    name: 'Minta Katalin',
    needs: 'Jövedelemvédelem betegség esetére',
    note: 'Vállalkozó. A férjével együtt dönt.',
    nextStep: 'Igényfelmérés elvégzése',
  },
  insured: {
    name: 'Próba Péter',
    needs: 'Életbiztosítás magának és a feleségének',
    note: 'Elégedett a szerződéssel. Tavasszal jöhet a lakásbiztosítás.',
    product: 'Családvédelem',
  },
} satisfies SampleStories
