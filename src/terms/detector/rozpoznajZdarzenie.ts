import { foldAccents } from '@/core/foldText'
import type { PrzyczynaZdarzenia, RelacjaZdarzenia, RodzajZdarzenia, ZdarzenieKlienta } from './zdarzenie'

const kinds: readonly (readonly [RodzajZdarzenia, RegExp])[] = [
  ['zgon', /zmarl|zgon|smierc|nie zyje|pogrzeb/],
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

const relations: readonly (readonly [RelacjaZdarzenia, RegExp])[] = [
  ['malzonek', /\b(?:zon[aeyi]|zonie|maz|meza|mezem|mezowi|malzon\w*)\b/],
  ['dziecko', /\b(?:syn\w{0,3}|cor(?:ka|ki|ce|ke)|dzieck\w*|dzieci)\b/],
  ['rodzic', /\b(?:(?:mam|tat)[aiey]|matk\w*|ojc\w*|ojciec|tesc\w*)\b/],
]

const days = String.raw`(?<!\d)(\d{1,3})\s*(?:dni|dzien|dob)`
const stay = new RegExp(days)
const intensiveCare = new RegExp(`${days}[^.,;\\d]{0,20}(?:oiom|intensywn)|(?:oiom|intensywn)[^.,;\\d]{0,20}${days}`)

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
  const relacja = first(relations)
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
