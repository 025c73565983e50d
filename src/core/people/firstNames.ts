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

/** By which a person is greeted. Some are written with the surname first. */
export function greetedBy(name: string | null | undefined): string {
  const words = (name ?? '').trim().split(/\s+/)
  return words.find((word) => commonFirstNames.has(word.toLowerCase())) ?? words[0]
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
