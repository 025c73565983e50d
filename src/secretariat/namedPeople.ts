// Whom a dictated sentence names, in whatever case.
import { isSameFullName } from '@/core/leads/clientMarks'
import { isSameName, nameTokens } from '@/core/leads/leadNames'
import {
  everydayNames,
  germanNouns,
  hisTitles,
  markNames,
  type SaidWord,
  timesAndNature,
  titles,
} from '@/core/people/everydayNames'
import { commonFirstNames, isFirm, isTitleOfOther, polishFirstNames } from '@/core/people/firstNames'
import { isSameWord } from '@/core/people/nameSpelling'
import type { Lead } from '@/core/records/lead'
import { remembered } from '@/core/texts/remembered'
import { currentLanguage } from '@/core/texts/text'
import { bestOf } from '@/ui/nameSearch'

interface Named {
  name?: string | null
  email?: string | null
}

type NamedClient = Named & Partial<Pick<Lead, 'clientType' | 'contactPerson' | 'managerName'>>

interface Word extends SaidWord {
  /** Those that it could be, in some case. */
  firstNames: readonly string[]
  /** In small letters, in a text that writes names with a capital. */
  isSmall: boolean
  /** Its neighbours, with no mark between them. */
  before?: Word
  next?: Word
}

interface Sentence {
  words: readonly Word[]
  isSaid: (name: string) => boolean
}

function readSentence(text: string): Sentence {
  const marked = markNames(text)
  const words = marked.map((word): Word => {
    return { ...word, isSmall: false, firstNames: [...commonFirstNames].filter((name) => isSameName(word.said, name)) }
  })
  const isGerman = currentLanguage() === 'de'
  const isNameWithCapital = ({ word, isCapital, isFirst, firstNames }: Word) =>
    isCapital && !isFirst && /\p{Ll}/u.test(word) && (isGerman || firstNames.length > 0)
  if (words.some(isNameWithCapital)) for (const word of words) word.isSmall = !word.isCapital
  for (const [place, word] of words.entries()) {
    if (!word.isJoined) continue
    word.before = words[place - 1]
    word.before.next = word
  }
  return { words, isSaid: remembered((name) => words.some((word) => isSameName(word.said, name))) }
}

const asks =
  /^(?:chce|potrzebuje|rezygnuje|(?:chcia|(?:po)?prosi|(?:za)?pyta|(?:za)?dzwoni|(?:za)?placi|podpisa|napisa|zglosi|odwola|zrezygnowa)(?:la?)?)$/
const isToldTo = /^(?:(?:do|ode|prze|wy)(?:sl|syl)|odda|odpis|odpowie|powie|podziekuj|przekaz|przypomn)/

/** An owl wants no policy, and nobody writes to a month: "Sowa chce OC", "Gołębiowi wyślij OWU". */
function isTreatedAsPerson({ said, isFirst, next }: Word, name: string): boolean {
  if (!isFirst || !next || !timesAndNature.has(name)) return false
  return said === name ? asks.test(next.said) : /(?:owi|ie)$/.test(said) && isToldTo.test(next.said)
}

/** "Jana Kota" and "Anny Kot", but not "z Piotrem piątek 10:00": a first name and its surname stand in one case. */
function isFirstNameOf(said: string, surname: string, other: string, firstName: string): boolean {
  const isUndeclined = firstName.endsWith('a') && !surname.endsWith('a')
  return (
    firstName !== surname &&
    isSameName(other, firstName) &&
    (isUndeclined || isSameWord(other, firstName) === isSameWord(said, surname))
  )
}

const isNoName = /^(?:klient|client|customer|doradc|adviser|advisor)/

/** As "Ola" in "dzwoniła Ola Wrona", but not "pan", "Klient" or "OC". In German every noun has a capital letter. */
function isUnknownFirstName({ said, word, isCapital, isFirst }: Word): boolean {
  const isName = isCapital && !isFirst && /\p{Ll}/u.test(word) && currentLanguage() !== 'de'
  return isName && !titles.test(said) && !isNoName.test(said)
}

/** "Piotr Sawicki" is no Piotr Wrona. In "do Piotra Nowak prosi o OC" only the first name is declined. */
function isFirstNameOfOther({ said, next }: Word, firstName: string, names: readonly string[]): boolean {
  const isSurname = next?.isCapital && /\p{Ll}/u.test(next.word) && next.firstNames.length === 0
  if (!isSurname || names.some((name) => isSameName(next.said, name))) return false
  return said === firstName || firstName.endsWith('a') || !/(?:[^aeiouym]|[sc]ki|dzki)$/.test(next.said)
}

/** "Pan Werner" is Jan Werner, and no Werner Braun. But "pan Adam" is called by his first name. */
function isCalledBy({ before }: Word, surname: string, names: readonly string[]): boolean {
  const [lastName, ...firstNames] = names.toReversed()
  const isSurname = lastName === surname && firstNames.some((name) => commonFirstNames.has(name))
  return isSurname && !polishFirstNames.has(surname) && titles.test(before?.said ?? '')
}

/** "Pana kota" is Mr Kot. But "pan musiał" is said of anybody, and "panu piątek" stands in two cases. */
function isDictatedSmall({ said, before }: Word, surname: string): boolean {
  const title = before?.said ?? ''
  const isInOneCase = !hisTitles.test(title) || (title === 'pan') === (said === surname)
  return currentLanguage() === 'pl' && timesAndNature.has(surname) && isInOneCase
}

/** Whether a word is this surname of his, and whether his first name is with it. "Marka Nowaka" is no Paweł Nowak. */
function surnameIn(word: Word, surname: string, names: readonly string[]): 'whole' | 'alone' | null {
  if (!isSameName(word.said, surname)) return null
  const isBeside = (firstNamesOf: (other: Word) => readonly string[]) =>
    [word.before, word.next].some(
      (other) => other && firstNamesOf(other).some((name) => isFirstNameOf(word.said, surname, other.said, name)),
    )
  if (isBeside(() => names)) return 'whole'
  if (word.before && isTitleOfOther(word.before.said, names)) return null
  // "Maja Górska" is no Mr Maj.
  if (word.firstNames.includes(word.said) && isFirstNameOfOther(word, word.said, names)) return null
  const isOfOther = isBeside(({ firstNames }) => firstNames) || (word.before && isUnknownFirstName(word.before))
  const isFirstName = commonFirstNames.has(surname) && !isCalledBy(word, surname, names)
  if (isFirstName || (names.length > 1 && isOfOther)) return null
  const isTitled = titles.test(word.before?.said ?? '')
  // "Der Herr weiß nicht" names no Mr Weiß.
  if (word.isSmall && (!isTitled || (everydayNames.has(surname) && !isDictatedSmall(word, surname)))) return null
  // "Mazury" is where one goes on holiday, and a case of "Mazura".
  const isLakeland = /^mazur(?:y|ach)$/.test(word.said) && (surname === 'mazur' || word.before?.said === 'na')
  if (!isTitled && isLakeland) return null
  if (!isTitled && currentLanguage() === 'de' && germanNouns.has(surname)) return null
  return !everydayNames.has(surname) || word.isName || isTreatedAsPerson(word, surname) ? 'alone' : null
}

/** Whose name has the most words in the text; of equals the first. */
export function findBestPersonMatch<Person extends Named>(text: string, people: readonly Person[] = []): Person | null {
  const { words } = readSentence(text)
  const wordsSaid = ({ name, email }: Person) => {
    const names = nameTokens(name || email)
    const isHis = (word: Word, name: string) =>
      commonFirstNames.has(name)
        ? isSameName(word.said, name) && !isFirstNameOfOther(word, name, names)
        : surnameIn(word, name, names) !== null
    return names.filter((name) => words.some((word) => isHis(word, name)))
  }
  return bestOf(people, (person) => wordsSaid(person).length)?.item ?? null
}

/** The names of anybody but these, known or not: what stands behind a title or a first name, and that itself. */
export function namesSaid(text: string, besides: readonly string[]): string[] {
  const others = besides.flatMap(nameTokens)
  const isFirstName = (word?: Word) => !!word?.isCapital && word.firstNames.length > 0
  return readSentence(text)
    .words.filter((word) => {
      const isSurname = word.isCapital && isFirstName(word.before)
      return isFirstName(word) || isSurname || (!word.isSmall && titles.test(word.before?.said ?? ''))
    })
    .map(({ said }) => said)
    .filter((said) => !others.some((name) => isSameName(said, name)))
}

interface Heard {
  /** All of his, and those that were said. */
  names: readonly string[]
  said: readonly string[]
  /** As "Jan Nowak", whatever else he is called. */
  isInFull: boolean
}

function hearPerson(names: readonly string[], { words, isSaid }: Sentence): Heard | null {
  // One that is known nowhere stands first.
  const surnames = names.length > 1 && !names.some((one) => commonFirstNames.has(one)) ? names.slice(1) : names
  const ways = surnames.filter(isSaid).flatMap((surname) => words.map((word) => surnameIn(word, surname, names)))
  return ways.some(Boolean) ? { names, said: names.filter(isSaid), isInFull: ways.includes('whole') } : null
}

/** A firm's name is made of words of the language: it needs all of them, or two together with a capital letter. */
function hearFirm(names: readonly string[], { words }: Sentence): Heard | null {
  const isOfIt = (word?: Word) => !!word && names.some((one) => isSameName(word.said, one))
  const found = words.filter((word) => isOfIt(word) && (names.length === 1 || isOfIt(word.before) || isOfIt(word.next)))
  const said = names.filter((one) => found.some((word) => isSameName(word.said, one)))
  const isNamed = found.some(({ isName }) => isName) || (said.length > 1 && said.length === names.length)
  return isNamed ? { names, said, isInFull: true } : null
}

function isCompany({ name, clientType }: NamedClient, names: readonly string[]): boolean {
  // A list's sole trader is a company by his tax number, and bears his own name.
  const isPerson = names.length === 2 && names.some((one) => commonFirstNames.has(one))
  return isFirm(name ?? '') || (clientType === 'Instytucja' && !isPerson)
}

/**
 * Whoever is named in full, or else by a surname that nobody shares: among so many, a first name alone means nobody. Of
 * two who are named so, none. A company is also found by whoever speaks for it.
 */
export function findNamedClient<Client extends NamedClient>(
  text: string,
  clients: readonly Client[] = [],
): Client | null {
  if (clients.length === 0) return null
  const sentence = readSentence(text)
  const own = clients.flatMap((client) => {
    const names = nameTokens(client.name || client.email)
    if (!names.some(sentence.isSaid)) return []
    const heard = isCompany(client, names) ? hearFirm(names, sentence) : hearPerson(names, sentence)
    return heard ? { ...heard, client } : []
  })
  const speakers = clients.flatMap((client) =>
    [client.contactPerson, client.managerName].flatMap((name) => {
      const heard = name ? hearPerson(nameTokens(name), sentence) : null
      const isClient = heard && own.some((one) => isSameFullName(one.client.name ?? '', name!))
      return heard && !isClient ? { ...heard, client } : []
    }),
  )
  const inFull = [own, speakers].map((heard) => heard.filter(({ isInFull }) => isInFull))
  return onlyOne(inFull.find(({ length }) => length > 0) ?? [...own, ...speakers])
}

/** "Jan Nowak" is the one who is called just so, and no Jan Nowak-Lis. */
function onlyOne<Client>(heard: readonly (Heard & { client: Client })[]): Client | null {
  const isWhole = ({ names, said }: Heard) => names.length === said.length
  const best = bestOf(heard, (one) => one.said.length + (isWhole(one) ? 0.5 : 0))?.item
  if (!best) return null
  const isLess = ({ said }: Heard) => said.length < best.said.length && said.every((word) => best.said.includes(word))
  const isLonger = (one: Heard) => isWhole(best) && !isWhole(one) && one.said.every((word) => best.said.includes(word))
  return heard.every((one) => one.client === best.client || isLess(one) || isLonger(one)) ? best.client : null
}
