import { isNearlySameName, nameTokens, surnamesOfCouple } from '@/core/leads/leadNames'
import { foldForMatch } from '@/core/texts/foldText'
import type { ClientForm } from '../client/clientForm'

/** First name and surname stand side by side, perhaps with a second name between them. */
const nearby = 2

/** What a form prints between the two: "Nazwisko: LIS PESEL: 720808… Imię (imiona): ZOFIA". */
const labels = /^(?:imi[eo]|nazwisk|pesel|pierwsze|drugie|name$|vorname|nachname|surname|first|last)/

function names(words: readonly string[], person: string): boolean {
  const [first, ...others] = nameTokens(person).map(surnamesOfCouple)
  const isOneOf = (word: string, forms: string[]) => forms.some((form) => isNearlySameName(word, form))
  return words.some((word, place) => {
    if (!first || !isOneOf(word, first)) return false
    const around = words.slice(Math.max(0, place - nearby), place + nearby + 1)
    return others.every((forms) => around.some((other) => isOneOf(other, forms)))
  })
}

type Client = Pick<ClientForm, 'contact' | 'policies'>

/** Whether a document names the client, his firm or anybody whom his policies insure. Of a nameless one it may be. */
export function namesClient(text: string, { contact, policies }: Client): boolean {
  const insured = policies.flatMap(({ members = [] }) => members.map(({ name }) => name))
  const people = [contact.name, contact.contactPerson, ...insured].filter((name) => nameTokens(name).length > 0)
  const firm = foldForMatch(contact.companyName)
  const nip = contact.nip.replace(/\D/g, '')
  if ((people.length === 0 && !firm) || (nip && text.replace(/\D/g, '').includes(nip))) return true
  // A scan's "0" and "1" within a word are letters.
  const letters = text.replace(/(?<=\p{L})0(?=\p{L})/gu, 'o').replace(/(?<=\p{L})1(?=\p{L})/gu, 'i')
  const words = nameTokens(letters).filter((word) => !labels.test(word) && !/^\d+$/.test(word))
  return (firm !== '' && foldForMatch(text).includes(firm)) || people.some((person) => names(words, person!))
}
