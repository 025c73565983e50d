import { personalNumbers } from '@/core/ai/personalNumbers'
import { isSameName, nameTokens, surnamesOfCouple } from '@/core/leads/leadNames'
import { everydayNames } from '@/core/people/everydayNames'
import { foldName, spellingsOf } from '@/core/people/nameSpelling'

const numberWords: Record<string, string> = {
  EMAIL: '[e-mail]',
  KONTO: '[numer konta]',
  PESEL: '[PESEL]',
  TELEFON: '[telefon]',
}

/** No day, hour, sum or age: "na ulicy Lipowej 12 maja". */
const houseNumber = String.raw`\s+\d+\p{L}?(?:\s*\/\s*\d+)?(?![\p{L}\d:]|[.,]\d|\s*(?:zł|tys|lat|letni|dni|godz|stycz|lut|marc|maj|kwie|czerw|lipc|sierp|wrze|pa[źz]dz|listop|grud))`
const flatNumber = String.raw`,?\s*(?:m|lok|mieszk\p{L}*|lokal\p{L}*)\.?(?:\s+nr)?\s*\d+\p{L}?(?![\p{L}\d])`
const flat = `(?:${flatNumber})?`
const shortStreet = String.raw`(?:ul|al|os|pl)(?:\.\s*|\s+)(?:\p{L}{1,5}\.|[^\s,.]+)(?:\s+(?:\p{L}{1,5}\.|[^\s,.]+)){0,2}?`
const streetWord = String.raw`(?:[Uu]lic(?:a|y|ę|ą|e)|[Aa]le(?:ja|i|ję|ją|je|jach)|[Oo]siedl(?:e|a|u|em)|[Pp]lac(?:u|em)?)`
/** "Na ulicy potrącił go samochód": a name begins with a capital letter, or is one dictated word. */
const streetName = String.raw`(?:\s+[\p{Lu}\d][^\s,.]*\.?(?:\s+[^\s,.]+){0,2}?|\s+(?!oko|przed|ponad|godz|dnia)\p{Ll}{4,})`

const replacements: readonly (readonly [RegExp, string])[] = [
  ...personalNumbers.map(([kind, form]) => [form, numberWords[kind]] as const),
  [/(?<![\d-])\d{2}-\d{3}(?![\d-])/g, '[kod pocztowy]'],
  [new RegExp(String.raw`(?<!\p{L})${shortStreet}${houseNumber}${flat}`, 'giu'), '[adres]'],
  [new RegExp(String.raw`(?<!\p{L})${streetWord}${streetName}${houseNumber}${flat}`, 'gu'), '[adres]'],
  // "Mieszka na Lipowej 12/4", and no "ciśnienie 120/80".
  [
    new RegExp(
      String.raw`(?<=(?<!\p{L})(?:na|przy|mieszka)\s)\p{Lu}\p{Ll}+(?:\s\p{Lu}\p{Ll}+)?\s+\d+\p{L}?(?:\s*\/\s*\d+(?!\d)|${flatNumber})`,
      'gu',
    ),
    '[adres]',
  ],
  [
    new RegExp(
      String.raw`(?<=(?<!\p{L})(?:(?:za)?mieszka\p{L}*\s+(?:na|przy|w)|adres\p{L}*:?)\s+)\p{Lu}\p{Ll}+(?:\s\p{Lu}\p{Ll}+)?${houseNumber}${flat}`,
      'gu',
    ),
    '[adres]',
  ],
  [/(?<!\p{L})(?:urodzon\p{L}*|ur\.)(?:\s+\S+){1,3}/giu, '[data urodzenia]'],
]

/** In each spelling. */
function letters(text: string): string[] {
  return spellingsOf(foldName(text)).map((spelling) => spelling.replace(/[^a-z]/g, ''))
}

/** In small letters a shorter one begins words of the language too. */
const shortestSmallStem = 5

/** How words begin that come from a name: "Kowalsk" of Kowalski, "Piotr" of Piotrek. */
function rdzenieImion(names: readonly string[]): string[] {
  return names
    .flatMap((name) => name.split(/[\s-]+/))
    .flatMap(letters)
    .filter((part) => part.length >= 3)
    .map((part) => (part.length >= 6 ? part.slice(0, -2) : part))
}

/** Takes out of a description what tells whose it is, before it leaves for a model. */
export function anonimizujOpis(description: string, people: readonly string[] = []): string {
  const masked = replacements.reduce((text, [form, word]) => text.replace(form, word), description)
  const stems = rdzenieImion(people)
  const names = people.flatMap(nameTokens).flatMap(surnamesOfCouple)
  const isName = (word: string) => {
    // Of Pola, Kamila and Mr Maj: "połamała", "kamień" and "w maju" name nobody.
    const isCapital = /^\P{L}*\p{Lu}/u.test(word)
    return letters(word).some(
      (said) =>
        stems.some((stem) => said.startsWith(stem) && (isCapital || stem.length >= shortestSmallStem)) ||
        names.some((name) => isSameName(said, name) && (isCapital || !everydayNames.has(name))),
    )
  }
  return masked.replace(/\S+/g, (word) => (isName(word) ? '[osoba]' : word))
}
