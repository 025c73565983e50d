import { lataPrzechowaniaDanych } from '@/core/claims/claimKinds'
import type { ClaimKindId, ClaimStatus, CytatOwu, SprawaSzkody, ZdarzenieSprawy } from '@/core/records/claim'
import type { PolicyCategoryId } from '@/core/records/policy'
import { addYearsIso } from '@/core/time/days'

/** What is done to a claim, so many days after the event. */
export interface ClaimStep {
  after: number
  event: Pick<ZdarzenieSprawy, 'typ'> & Partial<Pick<ZdarzenieSprawy, 'meta' | 'opis' | 'dlaKlienta'>>
  change: (claim: SprawaSzkody, day: string) => Partial<SprawaSzkody>
}

export interface ClaimStory {
  agent: 'agent' | 'agent2'
  rodzaj: ClaimKindId
  /** Of the policy that should pay. */
  category: PolicyCategoryId
  daysAgo: number
  opis: string
  miejsce?: string
  /** The days that the terms leave for reporting. */
  dniNaZgloszenie?: number
  ocKomunikacyjne?: boolean
  cytat?: CytatOwu
  /** A personal claim whose client lets the agent know of his health. */
  health?: { rozpoznanie: string; dniSzpitala: number; note?: string }
  steps: ClaimStep[]
}

function report(after: number, numer: string, kanalZgloszenia: string): ClaimStep {
  return {
    after,
    event: { typ: 'zgloszonoTU', meta: { numer }, dlaKlienta: true },
    change: (_claim, day) => ({
      numerSzkodyTU: numer,
      dataZgloszeniaTU: day,
      kanalZgloszenia,
      status: 'zgloszona',
    }),
  }
}

function status(
  after: number,
  next: ClaimStatus,
  dates: (day: string) => Partial<SprawaSzkody> = () => ({}),
): ClaimStep {
  return {
    after,
    event: { typ: 'status', meta: { status: next }, dlaKlienta: true },
    change: (_claim, day) => ({ status: next, ...dates(day) }),
  }
}

const decided = (day: string) => ({ dataDecyzji: day })

function payout(after: number, kwota: number, opis = ''): ClaimStep {
  return {
    after,
    event: { typ: 'wyplata', meta: { kwota }, dlaKlienta: true },
    change: ({ wyplaty, dataDecyzji }, day) => ({
      wyplaty: [...wyplaty, { data: day, kwota, opis }],
      status: 'wyplata',
      dataDecyzji: dataDecyzji || day,
    }),
  }
}

function guideDone(after: number, count: number): ClaimStep {
  return {
    after,
    event: { typ: 'krok', meta: { zrobione: true } },
    change: ({ przewodnik = [] }) => ({
      przewodnik: przewodnik.map((step, place) => (place < count ? { ...step, zrobione: true } : step)),
    }),
  }
}

function close(after: number): ClaimStep {
  return {
    after,
    event: { typ: 'zamknieta', meta: { status: 'zamknieta' }, dlaKlienta: true },
    change: ({ osobowa }, day) => ({
      status: 'zamknieta',
      zamknietoAt: `${day}T12:00:00.000Z`,
      usunacDanePo: osobowa ? addYearsIso(day, lataPrzechowaniaDanych) : '',
    }),
  }
}

function note(after: number, opis: string): ClaimStep {
  return { after, event: { typ: 'notatka', opis }, change: () => ({}) }
}

/** One for each state that a claim can be in. */
export const claimStories: readonly ClaimStory[] = [
  {
    agent: 'agent',
    rodzaj: 'mieszkanie_dom',
    category: 'property',
    daysAgo: 1,
    opis: 'Pękł wężyk pod zlewem. Woda zalała kuchnię i przeszła do sąsiada na dole.',
    miejsce: 'mieszkanie klienta',
    dniNaZgloszenie: 7,
    cytat: {
      tekst: 'Ubezpieczyciel odpowiada za zalanie wskutek awarii instalacji wodociągowej wewnątrz lokalu.',
      dokument: 'OWU mieszkania',
      strona: 12,
    },
    steps: [guideDone(0, 2)],
  },
  {
    agent: 'agent',
    rodzaj: 'powazne_zachorowanie',
    category: 'life',
    daysAgo: 4,
    opis: '',
    steps: [],
  },
  {
    agent: 'agent',
    rodzaj: 'komunikacja',
    category: 'motor',
    daysAgo: 9,
    opis: 'Inny kierowca najechał na tył auta na światłach. Sprawca podpisał oświadczenie.',
    miejsce: 'Poznań, rondo Kaponiera',
    ocKomunikacyjne: true,
    steps: [guideDone(0, 3), report(1, 'PL2026/118204', 'telefon')],
  },
  {
    agent: 'agent',
    rodzaj: 'zdrowie_szpital',
    category: 'life',
    daysAgo: 24,
    opis: 'Planowa operacja kolana, potem rehabilitacja.',
    health: {
      rozpoznanie: 'Rekonstrukcja więzadła krzyżowego',
      dniSzpitala: 4,
      note: 'Wypis odbierze w piątek, wtedy uzupełniamy wniosek.',
    },
    steps: [guideDone(5, 3), report(6, 'Z-2207/44', 'strona towarzystwa'), status(12, 'dokumenty')],
  },
  {
    agent: 'agent',
    rodzaj: 'mieszkanie_dom',
    category: 'property',
    daysAgo: 27,
    opis: 'Wichura zerwała część dachu i rynnę.',
    steps: [
      report(1, 'MD/77120', 'infolinia'),
      guideDone(2, 7),
      status(5, 'ogledziny'),
      note(6, 'Rzeczoznawca był, prosi o dwie wyceny dekarza.'),
    ],
  },
  {
    agent: 'agent',
    rodzaj: 'podroz',
    category: 'travel',
    daysAgo: 40,
    opis: 'Walizka nie doleciała, po tygodniu linia uznała ją za zaginioną.',
    miejsce: 'lotnisko w Lizbonie',
    steps: [report(2, 'TR-90311', 'mail'), guideDone(5, 5), status(20, 'decyzja', decided)],
  },
  {
    agent: 'agent',
    rodzaj: 'komunikacja',
    category: 'motor',
    daysAgo: 55,
    opis: 'Grad uszkodził maskę, dach i szybę.',
    steps: [
      guideDone(0, 7),
      report(1, 'AC/551902', 'aplikacja'),
      status(6, 'ogledziny'),
      payout(30, 6840.5, 'naprawa blacharska'),
      payout(34, 1150, 'szyba'),
    ],
  },
  {
    agent: 'agent',
    rodzaj: 'firma',
    category: 'business',
    daysAgo: 70,
    opis: 'Włamanie do magazynu, skradziono elektronarzędzia.',
    steps: [
      report(1, 'F-30118', 'telefon'),
      guideDone(3, 7),
      payout(35, 4200, 'część bezsporna'),
      status(48, 'reklamacja', (day) => ({ dataReklamacji: day })),
      note(49, 'Klient odwołuje się od wyceny narzędzi, dosłał faktury zakupu.'),
    ],
  },
  {
    agent: 'agent',
    rodzaj: 'nnw',
    category: 'accident',
    daysAgo: 95,
    opis: 'Skręcenie kostki na nartach.',
    health: { rozpoznanie: 'Skręcenie stawu skokowego', dniSzpitala: 0 },
    steps: [report(4, 'NW/20877', 'strona towarzystwa'), guideDone(6, 7), status(40, 'odmowa', decided)],
  },
  {
    agent: 'agent',
    rodzaj: 'zycie_zdarzenie',
    category: 'life',
    daysAgo: 130,
    opis: 'Urodzenie córki.',
    health: { rozpoznanie: 'Poród', dniSzpitala: 3 },
    steps: [guideDone(8, 3), report(8, 'Z-2011/07', 'strona towarzystwa'), payout(25, 2000), close(30)],
  },
  {
    agent: 'agent2',
    rodzaj: 'komunikacja',
    category: 'motor',
    daysAgo: 12,
    opis: 'Stłuczka na parkingu, wgnieciony błotnik.',
    steps: [report(2, 'AC/560014', 'telefon')],
  },
  {
    agent: 'agent2',
    rodzaj: 'zdrowie_szpital',
    category: 'life',
    daysAgo: 33,
    opis: 'Nagłe zapalenie wyrostka.',
    health: { rozpoznanie: 'Usunięcie wyrostka', dniSzpitala: 3 },
    steps: [report(10, 'Z-2260/19', 'mail')],
  },
]
