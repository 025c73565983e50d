/*
 * Fills the recruitment side of the demo: job offers, the logos shown with them, and candidates
 * spread over the stages. A short Person sample gives only what is special about a candidate;
 * candidateOf expands it into a full record with dates, history, consents and a decision that
 * agree with its stage. If the sample lists past jobs, a CV is drawn from the finished record and
 * stored as a file, and the record is saved after that so it can name the file.
 */
import {
  candidatesCollection,
  jobOffersCollection,
  officeLogosCollection,
  recruitmentLogosCollection,
} from '@/core/database/paths'
import type { EtapRekrutacji, Kandydat, OfertaPracy, WpisKandydata } from '@/core/records/recruitment'
import { stageChange, stageOf } from '@/core/recruitment/stages'
import { calendarAddMonths, msPerDay } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { candidateFilePath } from '../../files/candidateFiles'
import { pdfWriter } from '../../needs/pdfWriter'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import { drawLogo } from '../drawLogo'
import type { DemoPerson } from '../staff'

/**
 * Fixed ids, not drawn ones, because candidates refer to an offer: candidateOf writes agentOffer
 * into stronaId, which must equal the key the offer is stored under.
 */
const agentOffer = 'lipowa0agent0ubezpieczeniowy0001'
const assistantOffer = 'lipowa0asystentka0biura000000002'

/** Two offers, and candidates on every stage of their way. */
export default {
  order: 75,
  // Offers and logos are stored together first, then candidates one at a time, each awaited, so
  // the ids are drawn in the order of the samples.
  async fill(office) {
    const { documents, orgId } = office
    const logo = drawLogo()
    // The same logo goes to two collections, each time under orgId.
    await storeAll(documents, [
      ...offers(office),
      ...[recruitmentLogosCollection, officeLogosCollection].map((place) => [[place, orgId], { logo }] as const),
    ])
    // The position in the list is passed on as place, from which candidateOf makes the telephone
    // number and the town.
    for (const [place, person] of people(office.people).entries()) {
      const id = office.random.id()
      const candidate = candidateOf(office, person, place)
      // Candidates without past jobs get neither a file nor an entry in pliki. The id cv has to be
      // the same in the file's path and in pliki, since that is what links the entry with the
      // stored file.
      if (person.praca) {
        await office.storeFile(candidateFilePath(id, 'cv'), await cvOf(candidate, person.praca))
        candidate.pliki = [{ id: 'cv', nazwa: `CV ${candidate.nazwisko}.pdf`, rodzaj: 'cv', typ: 'PDF' }]
      }
      // Saved last, after pliki was added to the object; saving earlier would leave the file out
      // of the record.
      await documents.set([candidatesCollection, id], candidate)
    }
  },
} satisfies DemoStep

const daysAgo = ({ clock }: DemoOffice, days: number) => new Date(clock.now.getTime() - days * msPerDay).toISOString()

/**
 * Returns pairs of path and record, the form storeAll takes. The fields common to both offers sit
 * in shared and are spread first.
 */
function offers(office: DemoOffice): (readonly [string[], OfertaPracy])[] {
  const { orgId, people } = office
  const shared = {
    orgId,
    miasto: 'Kraków',
    nazwaBiura: 'Biuro Lipowa',
    kontaktRodo: 'Biuro Lipowa, ul. Lipowa 4, Kraków, rodo@lipowa.example',
    utworzyl: people.manager.email,
  }
  // One offer is active and one closed, and each was updated after it was created: 34 and 3 days
  // ago, 120 and 60 days ago. All candidates point to the active one.
  return [
    [
      [jobOffersCollection, agentOffer],
      {
        ...shared,
        stanowisko: 'Agent ubezpieczeniowy',
        forma: 'Umowa agencyjna',
        wynagrodzenie: 'Podstawa i prowizja',
        tytul: 'Agent ubezpieczeniowy, uczymy od zera',
        opis: 'Szukamy osoby, która lubi rozmawiać z ludźmi i dotrzymuje słowa.\n\nDostaniesz klientów z biura, opiekuna na pierwsze trzy miesiące i opłacony egzamin. Pracujesz w Krakowie, w części zdalnie.\n\nDoświadczenie w ubezpieczeniach nie jest potrzebne.',
        aktywna: true,
        utworzono: daysAgo(office, 34),
        zaktualizowano: daysAgo(office, 3),
        wejscia: 146,
      },
    ],
    [
      [jobOffersCollection, assistantOffer],
      {
        ...shared,
        stanowisko: 'Asystent(ka) biura',
        forma: 'Umowa o pracę i prowizja',
        wynagrodzenie: 'Podstawa i prowizja',
        tytul: 'Asystentka lub asystent biura',
        opis: 'Telefony, dokumenty i kalendarze trzech doradców.',
        aktywna: false,
        utworzono: daysAgo(office, 120),
        zaktualizowano: daysAgo(office, 60),
        wejscia: 58,
      },
    ],
  ]
}

/**
 * A sample may preset any field of the finished record, but name, stage and both ages are required
 * because candidateOf computes from them.
 */
interface Person extends Partial<Kandydat> {
  imie: string
  nazwisko: string
  etap: EtapRekrutacji
  /** Days since he came, and since he reached his stage. */
  age: number
  /**
   * Must not be greater than age, or the change of stage would come before the application in the
   * history. Equal values suit a candidate still on the first stage.
   */
  inStage: number
  /**
   * Past jobs as period, position and company, in that order. They serve twice: as facts in the
   * record and as lines of the CV.
   */
  praca?: [okres: string, stanowisko: string, firma: string][]
}

/**
 * One or more candidates for each stage used here, from nowy to rezygnacja. The spreads inside the
 * samples only group fields; a later field still wins over an earlier one.
 */
function people({ agent, agent3, manager }: Record<'agent' | 'agent3' | 'manager', DemoPerson>): Person[] {
  // Returns an object with the single key polecenie, so it can be spread straight into a sample.
  // The bonus counts as unpaid unless the third argument says otherwise.
  const referredBy = ({ uid, name }: DemoPerson, premia: number, wyplacona = false) => ({
    polecenie: { uid, nazwa: name, premia, wyplacona, kiedy: new Date().toISOString() },
  })
  // The value reczne in zrodloWpisu is what candidateOf tests to tell a candidate entered by hand
  // from one who applied through the page.
  const byHand = { zrodloWpisu: 'reczne', zrodlo: 'polecenie' }
  return [
    {
      ...{
        imie: 'Natalia',
        nazwisko: 'Wilk',
        etap: 'nowy',
        age: 0,
        inStage: 0,
        zrodlo: 'olx',
        doswiadczenie: 'do_roku',
      },
      praca: [['2024–2026', 'Doradca klienta', 'Salon meblowy Orzech']],
      wiadomosc: 'Dobrze rozmawiam z ludźmi i szybko się uczę. Mogę zacząć od przyszłego miesiąca.',
    },
    {
      ...{
        imie: 'Kamil',
        nazwisko: 'Dudek',
        etap: 'nowy',
        age: 4,
        inStage: 4,
        zrodlo: 'facebook',
        doswiadczenie: 'brak',
      },
      praca: [['2023–2026', 'Kurier', 'Przesyłki Jaskółka']],
      faktyCV: { stan: 'blad', kod: 'usluga' },
    },
    {
      ...{ imie: 'Zofia', nazwisko: 'Pawlak', etap: 'kontakt', age: 9, inStage: 2, zrodlo: 'qr', rejestr: 'w_trakcie' },
      doswiadczenie: '1_3_lata',
      praca: [['2021–2026', 'Specjalistka ds. sprzedaży', 'Sieć Promyk']],
    },
    {
      ...{ imie: 'Marek', nazwisko: 'Stępień', etap: 'rozmowa', age: 16, inStage: 6, zrodlo: 'olx', rejestr: 'tak' },
      ...{ doswiadczenie: 'ponad_3_lata', sprzedawal: ['majatkowe', 'zycie'] },
      praca: [
        ['2019–2026', 'Agent ubezpieczeniowy', 'Multiagencja Tarcza'],
        ['2015–2019', 'Sprzedawca', 'Salon samochodowy Zefir'],
      ],
    },
    {
      ...{
        imie: 'Iwona',
        nazwisko: 'Czajka',
        etap: 'decyzja',
        age: 21,
        inStage: 1,
        ...byHand,
        ...referredBy(agent, 500),
      },
      ocenaRozmowy: {
        oceny: { komunikacja: 5, doswiadczenie: 3, motywacja: 5, organizacja: 4, wiedza: 2 },
        notatki: { motywacja: 'Sama przeczytała o egzaminie i zna jego zakres.' },
        podsumowanie: 'Chce zacząć od ubezpieczeń mieszkań. Pyta o stałego opiekuna.',
        kto: manager.email,
        kiedy: new Date().toISOString(),
      },
    },
    {
      ...{ imie: 'Tomasz', nazwisko: 'Gajda', etap: 'przyjety', age: 32, inStage: 8, ...byHand },
      ...referredBy(agent3, 800),
      wdrozenie: { umowa: dzisIso(), dokumenty: dzisIso(), knfNumer: '11998877/A', knfData: dzisIso() },
    },
    {
      ...{ imie: 'Beata', nazwisko: 'Rybak', etap: 'odrzucony', age: 28, inStage: 12, zrodlo: 'facebook' },
      ...{ doswiadczenie: '1_3_lata', zgody: { rekrutacja: true, przyszle: true, kiedy: '' } },
      praca: [['2022–2026', 'Konsultantka telefoniczna', 'Centrum Echo']],
    },
    {
      imie: 'Oskar',
      nazwisko: 'Mazurek',
      etap: 'rezygnacja',
      age: 25,
      inStage: 15,
      zrodlo: 'olx',
      doswiadczenie: 'brak',
    },
  ]
}

/**
 * Expands a sample in layers: computed defaults first, parts that depend on the stage next, the
 * sample's own fields last. Kamil shows the effect: his jobs produce faktyCV, then his own faktyCV
 * with stan blad replaces it, so he has a CV file whose facts failed to be read.
 */
function candidateOf(office: DemoOffice, person: Person, place: number): Kandydat {
  // These four are taken out so that the final spread of given cannot bring them back. Age,
  // inStage and praca are no fields of the record in this form, and zgody is rebuilt below with a
  // real date in place of the sample's empty one.
  const { age, inStage, praca, zgody, ...given } = person
  const { clock, people: staff, orgId } = office
  // For Zofia, age 9 and inStage 2 mean she applied nine days ago and reached her stage two days
  // ago.
  const utworzono = daysAgo(office, age)
  const changed = daysAgo(office, inStage)
  // Decides who opens the history, the manager or the system, and whether consents and a
  // confirmation e-mail exist at all.
  const isByHand = given.zrodloWpisu === 'reczne'
  const entry = (kiedy: string, kto: string, co: string): WpisKandydata => ({ kiedy, kto, co })
  const kto = staff.manager.email
  const isRejected = given.etap === 'odrzucony'
  const isHired = given.etap === 'przyjety'
  return {
    orgId,
    email: `${given.imie}.${given.nazwisko}@poczta.example`
      .toLowerCase()
      .normalize('NFD')
      .replace(/[^\w.@]/g, ''),
    telefon: `600 200 ${301 + place}`,
    miasto: place % 3 === 0 ? 'Wieliczka' : 'Kraków',
    zrodlo: '',
    stronaId: agentOffer,
    oferta: { tytul: 'Agent ubezpieczeniowy, uczymy od zera', miasto: 'Kraków', nazwaBiura: 'Biuro Lipowa' },
    utworzono,
    zaktualizowano: changed,
    usunacPo: calendarAddMonths(clock.today, zgody?.przyszle ? 11 : 5),
    historia: [
      entry(utworzono, isByHand ? kto : 'system', isByHand ? 'Dodany ręcznie' : 'Zgłoszenie przez stronę rekrutacyjną'),
      ...(given.etap === 'nowy' ? [] : [stageChange({}, stageOf(given), { kto, kiedy: changed }).entry]),
    ],
    ...(!isByHand && {
      zgody: { rekrutacja: true, przyszle: zgody?.przyszle ?? false, kiedy: utworzono },
      emailPotwierdzenie: { stan: 'wyslany', kiedy: utworzono },
    }),
    ...(praca && {
      faktyCV: {
        praca: praca.map(([okres, stanowisko, firma]) => ({ okres, stanowisko, firma })),
        branze: ['sprzedaż'],
        jezyki: 'angielski B1',
        prawoJazdy: 'B',
      },
    }),
    ...((isRejected || isHired) && {
      decyzja: {
        jaka: isHired ? 'przyjety' : 'odrzucony',
        kto,
        kiedy: changed,
        ...(isRejected && { powod: 'Wybraliśmy inną osobę' }),
      },
    }),
    ...(isRejected && { lawka: { od: changed } }),
    ...given,
  }
}

/**
 * Takes contact data and languages from the finished candidate but the jobs from the sample,
 * because faktyCV may have been replaced and then holds no jobs.
 */
function cvOf(
  { imie, nazwisko, miasto, email, telefon, faktyCV }: Kandydat,
  praca: NonNullable<Person['praca']>,
): Promise<Buffer> {
  // The writer keeps the page as it grows, so the order of the calls is the order on paper, and
  // finish must come last because it yields the file's content.
  const pdf = pdfWriter({ Title: `CV ${imie} ${nazwisko}`, Author: `${imie} ${nazwisko}` })
  pdf.title(`${imie} ${nazwisko}`, `${miasto} · ${telefon} · ${email}`)
  pdf.heading('Doświadczenie')
  pdf.list(praca.map(([okres, stanowisko, firma]) => `${okres}: ${stanowisko}, ${firma}`))
  pdf.heading('Języki')
  // The fallback is used when faktyCV carries no languages, as with Kamil, whose facts hold only
  // an error.
  pdf.paragraph(faktyCV?.jezyki ?? 'angielski')
  return pdf.finish('CV')
}
