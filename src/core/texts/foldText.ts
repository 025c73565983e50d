// Forms of a text in which case and accents no longer matter. They differ on purpose: stored indexes and ids rest on them.
import { inLatinLetters } from './latinLetters'
import { oczyscTekst } from './textTools'

const slugLength = 40

export function withoutMarks(text: string): string {
  return text.normalize('NFD').replace(/[\u0300-\u036f]/g, '')
}

function lowerCase(value: unknown): string {
  return String(value ?? '').toLowerCase()
}

function foldPolishLetters(value: unknown): string {
  return lowerCase(value).replace(/[ąćęłńóśźż]/g, (letter) => 'acelnoszz'['ąćęłńóśźż'.indexOf(letter)])
}

function plainWords(text: string): string {
  return text.replace(/[^a-z0-9]+/g, ' ').trim()
}

/** Lower case without accents: "Łódź" is "lodz", and "Işık" is "isik", as its capitals are. */
export function foldAccents(value?: unknown): string {
  const text = lowerCase(value)
  return /[^ -~]/.test(text) ? withoutMarks(text).replaceAll('ł', 'l').replaceAll('ı', 'i') : text
}

/** As `foldAccents`, in Latin letters, and only they and digits are left, in words parted by single blanks. */
export function foldForMatch(value?: unknown): string {
  return plainWords(foldAccents(inLatinLetters(String(value ?? ''))))
}

/** As `foldForMatch`, but only Polish letters are folded; any other accented letter splits its word. */
export function foldHintText(value?: unknown): string {
  return plainWords(foldPolishLetters(value))
}

/** The form in which insurance terms are indexed and searched. */
export function normalizujTekstOwu(value?: unknown): string {
  const joined = String(value ?? '')
    .replaceAll('\r', '\n')
    .replace(/(?<=\p{L}{2})-[^\S\n]*\n\s*(?=\p{L}{2})/gu, '')
  return oczyscTekst(foldPolishLetters(joined).replace(/[^\p{L}\d\s]/gu, ' '))
}

export function slugNazwy(name: unknown): string {
  return plainWords(withoutMarks(lowerCase(name)))
    .replaceAll(' ', '-')
    .slice(0, slugLength)
}

/** For the built-in fonts of a PDF, which know nothing beyond ASCII. */
export function toPdfAscii(value: unknown): string {
  return withoutMarks(inLatinLetters(String(value ?? '')))
    .replaceAll('ł', 'l')
    .replaceAll('Ł', 'L')
    .replaceAll('ı', 'i')
    .replace(/\P{ASCII}/gu, '')
}
