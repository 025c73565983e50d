// What all screens of the referrers, the server and the referrer's zone agree on.
import { poprawnyEmail, toLowerTrimmed } from '../contact/emails'
import { isRealOfficeId } from '../people/roles'
import { normalizujTelefonPl } from '../contact/phoneNumbers'
import type {
  Naliczenie,
  Polecenie,
  ProfilPolecajacego,
  TypWynagrodzenia,
  WarunekWyplaty,
  WynagrodzeniePolecajacego,
} from '../records/referrer'
import { publicUrl } from '../settings'
import { oczyscTekst } from '../texts/textTools'
import { rewardValue } from './referrerTerms'

export const typyWynagrodzenia: readonly TypWynagrodzenia[] = [
  'kwota_za_kontakt',
  'kwota_za_sprzedaz',
  'procent_prowizji',
  'procent_skladki',
  'indywidualne',
]
export const warunkiWyplaty: readonly WarunekWyplaty[] = ['po_oplaceniu_1_skladki', 'po_zawarciu']
export const tematyPolecen = ['Życie', 'Zdrowie', 'Dom', 'Auto', 'Firma', 'Emerytura', 'Inne'] as const

export const limityPol = {
  imie: 40,
  nazwisko: 60,
  telefon: 20,
  email: 120,
  firma: 120,
  nip: 13,
  miejscowosc: 80,
  notatka: 300,
  opisWynagrodzenia: 300,
  powod: 300,
} as const

export const domyslneWynagrodzenie: Readonly<WynagrodzeniePolecajacego> = {
  typ: 'procent_prowizji',
  wartosc: '',
  warunek: 'po_oplaceniu_1_skladki',
  opis: '',
}

const shortestName = 2
const shortestDescription = 5

export function pelneImie(person: Pick<ProfilPolecajacego, 'imie' | 'nazwisko'> | null | undefined): string {
  return person ? `${oczyscTekst(person.imie)} ${oczyscTekst(person.nazwisko)}`.trim() : ''
}

const initialOf = (surname: unknown) => {
  const [letter] = oczyscTekst(surname)
  return letter ? `${letter.toUpperCase()}.` : ''
}

export function imieIInicjal(firstName: unknown, surname: unknown): string {
  return `${oczyscTekst(firstName)} ${initialOf(surname)}`.trim()
}

export function etykietaKlienta({ klient }: Pick<Polecenie, 'klient'>): string {
  return klient ? imieIInicjal(klient.imie, klient.inicjal || klient.nazwisko) : ''
}

/** Every reward for a referral: one, or one for each policy that the client has bought. */
export function naliczeniaPolecenia({ naliczenie, kolejneNaliczenia = [] }: Polecenie): Naliczenie[] {
  return naliczenie ? [naliczenie, ...kolejneNaliczenia] : []
}

/** Whoever worked alone before keeps his referrers; what belongs to an office stays with it when its agent leaves. */
export function isOfFormerOffice({ orgId }: Pick<ProfilPolecajacego, 'orgId'>, officeNow: string | null): boolean {
  return isRealOfficeId(orgId) && orgId !== officeNow
}

/** His own zone. The link alone signs nobody in. */
export function adresStrefyPolecajacego(code: string, address = publicUrl): string {
  return `${address}/polecam/${code}`
}

/** Where a client leaves his contact by himself, credited to this referrer. */
export function adresFormularzaKlienta(code: string, address = publicUrl): string {
  return `${address}/p/${code}`
}

export type Flags<Name extends string> = Partial<Record<Name, boolean>>

const onlySet = <Name extends string>(flags: Record<Name, boolean>): Flags<Name> =>
  Object.fromEntries(Object.entries(flags).filter(([, isWrong]) => isWrong)) as Flags<Name>

const isNameWrong = (name: unknown, longest: number) => {
  const { length } = oczyscTekst(name)
  return length < shortestName || length > longest
}

export interface DaneOsoby {
  imie?: unknown
  nazwisko?: unknown
  telefon?: string
  email?: string
}

export type BledyOsoby = Flags<'imie' | 'nazwisko' | 'telefon' | 'email'>

/** The same for a referrer and for the client whom he recommends. */
export function walidujOsobe({ imie, nazwisko, telefon, email }: DaneOsoby): BledyOsoby {
  const address = toLowerTrimmed(email)
  return onlySet({
    imie: isNameWrong(imie, limityPol.imie),
    nazwisko: isNameWrong(nazwisko, limityPol.nazwisko),
    telefon: !normalizujTelefonPl(telefon),
    email: address !== '' && !poprawnyEmail(address),
  })
}

export type BledyWynagrodzenia = Flags<'typ' | 'opis' | 'wartosc'>

export function walidujWynagrodzenie(terms: Partial<WynagrodzeniePolecajacego> | null | undefined): BledyWynagrodzenia {
  const { typ, opis } = terms ?? {}
  if (!typ || !typyWynagrodzenia.includes(typ)) return { typ: true }
  if (typ === 'indywidualne') return onlySet({ opis: oczyscTekst(opis).length < shortestDescription })
  const amount = rewardValue(terms)
  return onlySet({ wartosc: amount === null || amount < 0 || (typ.startsWith('procent_') && amount > 100) })
}

export function walidujPolecajacego(
  values: DaneOsoby & { wynagrodzenie?: Partial<WynagrodzeniePolecajacego> },
): BledyOsoby & BledyWynagrodzenia {
  return { ...walidujOsobe(values), ...walidujWynagrodzenie(values.wynagrodzenie) }
}
