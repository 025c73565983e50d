import { foldAccents } from '@/core/texts/foldText'
import type { PrzyczynaZdarzenia, RelacjaZdarzenia, RodzajZdarzenia, ZdarzenieKlienta } from './zdarzenie'

const kinds: readonly (readonly [RodzajZdarzenia, RegExp])[] = [
  ['zgon', /zmarl|umarl|zgon|smierc|nie zyje|pogrzeb/],
  ['urodzenie', /urodzil|urodzenie|porod|narodzin/],
  ['zachorowanie', /nowotw|\braka?\b|onkol|zawal|udar|bialacz|chloniak|czerniak|stwardnien/],
  ['zlamanie', /zlama|oparz/],
  ['operacja', /operac|zabieg|wyciec|endoproteza|artroskop/],
  ['szpital', /szpital|hospitaliz|oddzial|oiom|intensywnej terapii/],
  ['niezdolnosc', /niezdoln|renta|orzeczen|zwolnien/],
  ['uraz', /uraz|uszczerb|kontuzj|skrecen|zwichni|wstrzas/],
]

const causes: readonly (readonly [PrzyczynaZdarzenia, RegExp])[] = [
  ['komunikacyjny', /samochod|auto|kolizj|potracon|motocykl|rower|komunikac|drogow/],
  ['wypadek', /wypad|upad|przewroc|spadl|spadn|poslizg|uderzyl|pogryz/],
  ['choroba', /choroba|chory|chora|zachorowa|infekcj|zapaleni|grypa|covid/],
]

/** Each as the one who does something, and as the one to whom it happens ("śmierć żony", "u syna"). */
const relations: readonly (readonly [RelacjaZdarzenia, who: string, whose: string])[] = [
  ['malzonek', 'zona|maz|(?:wspol)?malzon(?:ek|ka)', 'zony|meza|(?:wspol)?malzonk[ai]'],
  ['dziecko', 'syn|synek|corka|coreczka|dziecko', 'syna|synka|corki|coreczki|dziecka'],
  ['rodzic', 'mama|matka|tata|ojciec|tesc|tesciowa', 'mamy|matki|taty|ojca|tescia|tesciowej'],
]

const insured = '(?:klient|ubezpieczon)'
const clauses = /[.,;:!?\n]| (?:ze|bo|a|ale|gdy|kiedy|ktor\w+) /
const happening = [...kinds, ...causes].map(([, words]) => words.source).join('|')
/** The noun for what has happened, and whose it is. */
const happeningOf = (whose: string) => new RegExp(String.raw`(?:${happening})\w* (?:${whose})\b|\bu (?:${whose})\b`)

/**
 * Whom it concerns is said where the event is told first, or by itself ("uraz kolana, syn klienta"). Whoever is only
 * mentioned, such as those whom a client leaves behind, does not count.
 */
function relationIn(said: string): RelacjaZdarzenia | undefined {
  const parts = said.split(clauses).map((part) => part.trim())
  const told = parts.find((part) => new RegExp(happening).test(part)) ?? ''
  const find = (pattern: (who: string, whose: string) => RegExp, text: string) =>
    relations.find(([, who, whose]) => pattern(who, whose).test(text))?.[0]

  if (happeningOf(String.raw`${insured}\w+`).test(told)) return undefined
  const affected = find((_who, whose) => happeningOf(whose), told)
  if (affected || new RegExp(String.raw`\b${insured}[ya]?\b(?<!klienta)|\bklientka\b`).test(told)) return affected
  const alone = (who: string, whose: string) => new RegExp(String.raw`^(?:${who}|u (?:${whose}))(?: ${insured}\w+)?$`)
  return (
    find((who) => new RegExp(String.raw`\b(?:${who})\b`), told) ??
    parts.map((part) => find(alone, part)).find((relation) => relation)
  )
}

const days = String.raw`(?<!\d)(\d{1,3})\s*(?:dni|dzien|dob)`
const stay = new RegExp(days)
const intensiveCare = new RegExp(`${days}[^.,;\\d]{0,20}(?:oiom|intensywn)|(?:oiom|intensywn)[^.,;\\d]{0,20}${days}`)

/** What an insured person is to the client, in the words of the policy: "Żona", "syn (12 lat)". */
export function relacjaZOpisu(text: string): RelacjaZdarzenia | undefined {
  const said = foldAccents(text)
  return relations.find(([, who]) => new RegExp(String.raw`\b(?:${who})\b`).test(said))?.[0]
}

type Recognised = Partial<Pick<ZdarzenieKlienta, 'rodzaje' | 'przyczyna' | 'dni' | 'dniOIOM' | 'relacja'>>

/** What a description tells of the event. A field that it says nothing of is left out. */
export function rozpoznajZdarzenie(text: string): Recognised {
  const said = foldAccents(text)
  const first = <Found>(table: readonly (readonly [Found, RegExp])[]) =>
    table.find(([, words]) => words.test(said))?.[0]

  const found = kinds.filter(([, words]) => words.test(said)).map(([kind]) => kind)
  // A fracture is an injury by itself.
  const rodzaje = found.includes('zlamanie') ? found.filter((kind) => kind !== 'uraz') : found
  const przyczyna = first(causes)
  // A birth is the parents' event.
  const relacja = rodzaje.join() === 'urodzenie' ? undefined : relationIn(said)
  const dni = stay.exec(said)?.[1]
  const inCare = intensiveCare.exec(said)
  const dniOIOM = inCare?.[1] ?? inCare?.[2]
  return {
    ...(rodzaje.length > 0 && { rodzaje }),
    ...(przyczyna && { przyczyna }),
    ...(relacja && { relacja }),
    ...(dni && { dni: Number(dni) }),
    ...(dniOIOM && { dniOIOM: Number(dniOIOM) }),
  }
}
