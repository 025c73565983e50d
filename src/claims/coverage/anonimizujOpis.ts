import { foldAccents } from '@/core/foldText'

/** In this order: a longer number must be gone before a shorter one is looked for. */
const replacements: readonly (readonly [RegExp, string])[] = [
  [/[\w.+-]+@[\w-]+\.[\w.]+/g, '[e-mail]'],
  [/(?<!\d)\d{11}(?!\d)/g, '[PESEL]'],
  [/(?<!\d)(?:\+48[ -]?)?(?:\d{3}[ -]?\d{3}[ -]?\d{3}|\d{2}[ -]\d{3}[ -]\d{2}[ -]\d{2})(?!\d)/g, '[telefon]'],
  [/(?<![\d-])\d{2}-\d{3}(?![\d-])/g, '[kod pocztowy]'],
  [/(?<!\p{L})(?:ul|al|os|pl)\.?(?:\s+[^\s,.]+){1,3}?\s+\d+\p{L}?(?:\s*\/\s*\d+)?(?![\p{L}\d])/giu, '[adres]'],
  [/(?<!\p{L})(?:urodzon\p{L}*|ur\.)(?:\s+\S+){1,3}/giu, '[data urodzenia]'],
]

function letters(text: string): string {
  return foldAccents(text).replace(/[^a-z]/g, '')
}

/** What stays the same when a name is declined: "Kowalsk" of Kowalski, "Ann" of Anna. */
function rdzenieImion(names: readonly string[]): string[] {
  return names
    .flatMap((name) => name.split(/[\s-]+/))
    .map(letters)
    .filter((part) => part.length >= 3)
    .map((part) => (part.length >= 6 ? part.slice(0, -2) : part.replace(/(?<=...)[aeiouy]$/, '')))
}

/** Takes out of a description what tells whose it is, before it leaves for a model. */
export function anonimizujOpis(description: string, people: readonly string[] = []): string {
  const masked = replacements.reduce((text, [form, word]) => text.replace(form, word), description)
  const stems = rdzenieImion(people)
  return masked.replace(/\S+/g, (word) => (stems.some((stem) => letters(word).startsWith(stem)) ? '[osoba]' : word))
}
