import { foldAccents } from '../foldText'

const women = `agata agnieszka aleksandra alicja aneta anna barbara beata bożena danuta dorota edyta elżbieta ewa ewelina
  grażyna halina irena iwona izabela jadwiga joanna jolanta julia justyna karolina katarzyna krystyna magdalena
  małgorzata maria marta monika natalia patrycja paulina renata sylwia teresa zofia`

const men = `adam andrzej artur bartosz damian daniel dariusz dawid grzegorz henryk jacek jakub jan janusz jarosław jerzy
  józef kacper kamil karol krzysztof łukasz maciej marcin marek mariusz mateusz michał paweł piotr przemysław rafał robert
  ryszard sebastian stanisław szymon tadeusz tomasz wojciech zbigniew`

/** In lower case. People often type without Polish letters, so those names stand in both spellings. */
export const commonFirstNames: ReadonlySet<string> = new Set(
  `${women} ${men}`.split(/\s+/).flatMap((name) => [name, foldAccents(name)]),
)

/** "sp. z o.o.", "S.C." and the like, once their dots are gone. */
const legalForm = /(?:^|\s)(?:sp|spj|spk|spp|ska|sa|sc|spolka|oo|phu|fhu|puh|pphu|ppuh|fuh|zphu)(?:\s|$)/

/** How a firm's name begins, such as "Piekarnia", "Hurtownia" or "Auto-Serwis". No first name does. */
const trade =
  /^(?:\p{L}+[lrw]nia|agencja|apteka|auto|biuro|centrum|firma|fundacja|gabinet|gospodarstwo|grupa|hotel|instytut|kancelaria|klinika|klub|lodziarnia|osrodek|pizzeria|parafia|pensjonat|przedsiebiorstwo|przedszkole|przychodnia|restauracja|salon|serwis|sklep|spoldzielnia|stacja|stowarzyszenie|studio|szkola|tartak|transport|uslugi|warsztat|wspolnota|zaklad|zespol)(?![\p{L}\d])/u

function isFirm(name: string): boolean {
  const folded = foldAccents(name).trim()
  return trade.test(folded) || legalForm.test(folded.replaceAll('.', ''))
}

/** By which a person is greeted; a firm has no first name. Some are written with the surname first. */
export function greetedBy(name: string | null | undefined): string {
  if (isFirm(name ?? '')) return ''
  const words = (name ?? '').trim().split(/\s+/)
  const first = words.find((word) => commonFirstNames.has(word.toLowerCase())) ?? words[0]
  // Lists from insurers write whole names in capitals.
  if (first.length < 2 || first !== first.toUpperCase()) return first
  return first.toLowerCase().replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase())
}

/** Each name once, capitalised, in the order of the text. Inflected forms are not recognised. */
export function findFirstNames(text: string | null | undefined): string[] {
  const words = (text ?? '')
    .toLowerCase()
    .replace(/[^a-ząćęłńóśźż\s]/g, '')
    .split(/\s+/)
  return [...new Set(words)]
    .filter((word) => commonFirstNames.has(word))
    .map((name) => name[0].toUpperCase() + name.slice(1))
}
