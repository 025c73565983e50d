// What can be ticked in a needs analysis. The codes are stored; the Polish labels are printed in the document.

const labelled = <Code extends string>(labels: Record<Code, string>) => labels

/**
 * `labelled` returns its argument unchanged; it is there so that the codes are inferred as literal
 * keys while the labels are checked to be strings.
 */
export const formyRozmowyApk = labelled({
  spotkanie: 'spotkanie osobiste',
  telefon: 'rozmowa telefoniczna',
  online: 'rozmowa online (wideo)',
})

/**
 * The order here is the order in the document, because `writeNeeds` walks this array and not the
 * client's choices. An `id` is also the key of an area's sum and of its plans for later, and a
 * risk is stored as area and code joined by a dot. Renaming either would leave stored answers
 * without a label. `as const` keeps the ids literal for `ObszarId`, and `satisfies` checks the
 * shape without widening them.
 */
export const obszaryRyzyk = [
  {
    id: 'zycie',
    nazwa: 'Życie i rodzina',
    kategoria: 'life',
    ryzyka: {
      smierc: 'Śmierć (zabezpieczenie rodziny, kredytu)',
      powazneZachorowanie: 'Poważne zachorowanie',
      niezdolnosc: 'Niezdolność do pracy',
      szpital: 'Pobyt w szpitalu',
      operacje: 'Operacje chirurgiczne',
      dzieci: 'Ochrona dzieci',
    },
  },
  {
    id: 'zdrowie',
    nazwa: 'Zdrowie',
    kategoria: 'health',
    ryzyka: {
      opieka: 'Prywatna opieka medyczna (wizyty, badania)',
      leczenie: 'Kosztowne leczenie (także za granicą)',
    },
  },
  {
    id: 'nnw',
    nazwa: 'Wypadki',
    kategoria: 'accident',
    ryzyka: { nnw: 'Następstwa nieszczęśliwych wypadków (NNW)', nnwSzkolne: 'NNW dziecka (szkolne)' },
  },
  {
    id: 'majatek',
    nazwa: 'Dom i mieszkanie',
    kategoria: 'property',
    ryzyka: {
      mury: 'Mury (budynek, lokal)',
      ruchomosci: 'Ruchomości domowe',
      kradziez: 'Kradzież z włamaniem',
      ocPrywatne: 'OC w życiu prywatnym',
      assistanceDom: 'Assistance domowe',
    },
  },
  {
    id: 'komunikacja',
    nazwa: 'Samochód',
    kategoria: 'motor',
    ryzyka: {
      oc: 'OC komunikacyjne',
      ac: 'Autocasco (AC)',
      nnwKierowcy: 'NNW kierowcy i pasażerów',
      assistance: 'Assistance',
      szyby: 'Szyby',
    },
  },
  {
    id: 'podroz',
    nazwa: 'Podróże',
    kategoria: 'travel',
    ryzyka: {
      kosztyLeczenia: 'Koszty leczenia za granicą',
      bagaz: 'Bagaż',
      ocPodroz: 'OC w podróży',
      sport: 'Sporty wysokiego ryzyka',
    },
  },
  {
    id: 'firma',
    nazwa: 'Firma',
    kategoria: 'business',
    ryzyka: {
      ocDzialalnosci: 'OC działalności',
      ocZawodowe: 'OC zawodowe',
      mienie: 'Mienie firmy',
      pracownicy: 'Ubezpieczenie pracowników',
      flota: 'Pojazdy firmowe',
    },
  },
  {
    id: 'rolne',
    nazwa: 'Gospodarstwo rolne',
    kategoria: 'agri',
    ryzyka: { ocRolnika: 'OC rolnika', budynkiRolne: 'Budynki rolne', uprawy: 'Uprawy i zwierzęta' },
  },
] as const satisfies readonly { id: string; nazwa: string; kategoria: string; ryzyka: Record<string, string> }[]

/**
 * Taken from the array, so an area added there joins the type by itself.
 */
export type ObszarId = (typeof obszaryRyzyk)[number]['id']

/**
 * The area is put before the code, so a code has to be unique only within its area: `nnw` in the
 * area `nnw` becomes `nnw.nnw`. The pairs keep the order in which the risks are written above.
 */
export function ryzykaObszaru(area: (typeof obszaryRyzyk)[number]): [key: string, label: string][] {
  return Object.entries<string>(area.ryzyka).map(([code, label]) => [`${area.id}.${code}`, label])
}

/** By key, such as `zycie.smierc`. */
export const etykietyRyzykApk: Record<string, string> = Object.fromEntries(obszaryRyzyk.flatMap(ryzykaObszaru))

/**
 * Some codes recur in this file with another meaning: `dzieci` is also a risk and `firma` an area.
 * A code can be read only with its own catalogue.
 */
export const sytuacjeZycioweApk = labelled({
  partner: 'Jest w związku małżeńskim lub partnerskim',
  dzieci: 'Ma dzieci',
  kredyt: 'Spłaca kredyt hipoteczny',
  dom: 'Ma dom lub mieszkanie',
  samochod: 'Ma samochód',
  etat: 'Pracuje na etacie',
  firma: 'Prowadzi działalność gospodarczą',
  rolnik: 'Prowadzi gospodarstwo rolne',
  podroze: 'Podróżuje za granicę',
  emeryt: 'Jest na emeryturze',
})

/**
 * Here `kredyt` and `zycie` are lengths of cover, neither a fact about the client nor an area of
 * risk.
 */
export const okresyOchronyApk = labelled({
  rok: '1 rok (z odnowieniem)',
  kilka: '2 do 5 lat',
  dlugo: '5 do 10 lat',
  bardzoDlugo: 'ponad 10 lat',
  kredyt: 'na czas spłaty kredytu',
  zycie: 'do końca życia',
})

/**
 * The number in a code is the upper limit of a month: `do200` means 100 to 200 zł. `ponad500` has
 * no upper limit, and `rocznie` is not monthly. `brak` is an answer with a label of its own, so it
 * is printed, unlike an unknown code, for which `labelOf` gives ''.
 */
export const budzetyApk = labelled({
  do50: 'do 50 zł miesięcznie',
  do100: '50 do 100 zł miesięcznie',
  do200: '100 do 200 zł miesięcznie',
  do500: '200 do 500 zł miesięcznie',
  ponad500: 'ponad 500 zł miesięcznie',
  rocznie: 'jednorazowo lub rocznie',
  brak: 'klient nie określił budżetu',
})

/**
 * A person's profile can also have the status `broker`, which is no key here.
 */
export const statusyAgentaApk = labelled({
  wylaczny: 'agent ubezpieczeniowy działający na rzecz jednego zakładu ubezpieczeń',
  multiagencja: 'agent ubezpieczeniowy działający na rzecz kilku zakładów ubezpieczeń',
})

export const decyzjeApk = labelled({
  przyjal: 'Klient wybrał proponowaną umowę.',
  inny: 'Klient wybrał rozwiązanie inne niż proponowane.',
  odlozyl: 'Klient odłożył decyzję.',
})

export const przekazanieApk = labelled({
  email: 'e-mailem (na wniosek klienta)',
  papier: 'w postaci papierowej',
})

/**
 * In lower case because `writeNeeds` puts them after the area's name and a colon. It indexes them
 * directly, without the fallback of `labelOf`, so there must be a key for each `stan`.
 */
export const stanyPrzyszlosciApk = labelled({ mam: 'ma już ubezpieczenie', pozniej: 'rozważy później' })
