// How a person is named and coloured.
import { toLowerTrimmed } from '../contact/emails'
import { translate } from '../texts/text'
import { oczyscTekst } from '../texts/textTools'
import { foldName, inAnySpelling } from './nameSpelling'

type Text = string | null | undefined

/** Whom one can choose for something new. Who is switched off is named only where he already stands. */
export function peopleToChoose<P extends { isBlocked?: boolean }>(
  people: readonly P[],
  isChosen?: (person: P) => unknown,
): P[] {
  return people.filter((person) => !person.isBlocked || isChosen?.(person))
}

/** The same for grants and other records that name somebody by his uid. */
export function withoutSwitchedOff<R>(
  records: readonly R[],
  people: readonly { id: string; isBlocked?: boolean }[],
  uidOf: (record: R) => string,
): R[] {
  const left = new Set(people.flatMap(({ id, isBlocked }) => (isBlocked ? id : [])))
  return records.filter((record) => !left.has(uidOf(record)))
}

const nobodysColor = '#94a3b8'
const agentColors = ['#3b82f6', '#10b981', '#f59e0b', '#ef4444', '#8b5cf6', '#ec4899', '#06b6d4', '#84cc16']
const avatarColors = [
  '#f43f5e',
  '#0ea5e9',
  '#8b5cf6',
  '#f59e0b',
  '#10b981',
  '#06b6d4',
  '#6366f1',
  '#d946ef',
  '#14b8a6',
  '#f97316',
]

export function getDisplayName(name: Text, email?: Text): string {
  if (name?.trim()) return name
  return email?.split('@')[0] || translate('common.userOfKelvo')
}

/** For a greeting, so the stand-in is in the vocative. */
export function getFirstName(name?: Text): string {
  return name?.trim().split(' ')[0] || translate('common.adviserCalled')
}

export function firstNameOrUser(name?: Text): string {
  return name ? name.split(' ')[0] : translate('sek.Messenger.uzytkownik')
}

export function nazwaLubEmail(person: { name?: Text; email?: Text } | null | undefined): string {
  return person?.name || person?.email || ''
}

/** What to call each of these people: who shares his name with another of them bears his e-mail too. */
export function namesAmong(people: readonly Parameters<typeof nazwaLubEmail>[0][]): typeof nazwaLubEmail {
  const seen = new Set<string>()
  const shared = new Set(people.map(nazwaLubEmail).filter((name) => seen.has(name) || !seen.add(name)))
  return (person) => {
    const name = nazwaLubEmail(person)
    return shared.has(name) && person?.email ? `${name} (${person.email})` : name
  }
}

/** Stands in place of an adviser's e-mail where a manager looks at the clients who have none. */
export const withoutAdviser = 'unassigned'

/** Of the adviser whom a manager has chosen to look at, by his e-mail. */
export function nameOfChosen(chosen: string, people: readonly { email: string; name?: string }[]): string {
  if (chosen === withoutAdviser) return translate('sek.GornyPasekListy.nieprzypisani')
  const person = people.find(({ email }) => toLowerTrimmed(email) === toLowerTrimmed(chosen))
  return person ? namesAmong(people)(person) : chosen
}

/** Whether two full names may be one person's: every word of the shorter one stands in the other. */
export function namesAgree(one: Text, other: Text): boolean {
  return haveSameWords(foldName(one), foldName(other))
}

const haveSameWords = inAnySpelling((one, other) => {
  const wordsOf = (name: string): string[] => name.match(/[a-z0-9]+/g) ?? []
  const [shorter, longer] = [wordsOf(one), wordsOf(other)].sort((a, b) => a.length - b.length)
  return shorter.length > 0 && shorter.every((word) => longer.includes(word))
})

const longestSenderName = 60

/** What a mail, an SMS or a notification begins with. A name may not hold a message of its own. */
export function senderName(person: Parameters<typeof nazwaLubEmail>[0]): string {
  return oczyscTekst(nazwaLubEmail(person)).slice(0, longestSenderName)
}

/** Of a name or an e-mail. */
export function inicjaly(text: Text): string {
  const words = (text ?? '').split(/[\s@.]+/).filter(Boolean)
  const letters = words.slice(0, 2).map(([first]) => first)
  return letters.join('').toUpperCase() || '?'
}

/** One person has the same colour everywhere, by e-mail or name. */
export function getAgentColor(text: Text): string {
  if (!text) return nobodysColor
  let hash = 0
  for (let index = 0; index < text.length; index++) hash = (hash << 5) - hash + text.charCodeAt(index)
  return agentColors[Math.abs(hash) % agentColors.length]
}

export function kolorAwatara(uid: Text): string {
  const sum = (uid ?? '').split('').reduce((total, character) => total + character.charCodeAt(0), 0)
  return avatarColors[sum % avatarColors.length]
}

/** Names by lower-case e-mail. */
export type PeopleDirectory = ReadonlyMap<string, string>

const personFields = [
  ['email', 'name'],
  ['bossEmail', 'bossName'],
  ['assistantEmail', 'assistantName'],
  ['ownerEmail', 'ownerName'],
  ['personEmail', 'personName'],
  ['agentEmail', 'agentName'],
] as const

type RecordList = readonly (object | null | undefined)[] | null | undefined

/** Gathers names from records that are loaded anyway. The first name found for an e-mail stays. */
export function buildPeopleDirectory(...lists: RecordList[]): PeopleDirectory {
  const directory = new Map<string, string>()
  for (const record of lists.flat()) {
    const fields = (record ?? {}) as Record<string, unknown>
    for (const [emailField, nameField] of personFields) {
      const email = toLowerTrimmed(fields[emailField])
      const name = String(fields[nameField] ?? '').trim()
      if (email && name && !name.includes('@') && !directory.has(email)) directory.set(email, name)
    }
  }
  return directory
}

function nameFromEmail(email: string): string {
  const mailbox = email.split('@')[0]
  const words = mailbox.split(/[._+-]+/).filter((word) => /\D/.test(word))
  return words.map((word) => word[0].toUpperCase() + word.slice(1)).join(' ') || mailbox
}

/** The name from the directory, else one guessed from the e-mail. */
export function personLabel(email: Text, directory?: PeopleDirectory | null, { fallback = '—' } = {}): string {
  const key = toLowerTrimmed(email)
  if (key === 'system') return 'System'
  return directory?.get(key) ?? (nameFromEmail(key) || fallback)
}

/** A stored text in which colleagues stand by their e-mails. */
export function withPeopleNamed(text: string, directory: PeopleDirectory): string {
  return text.replace(/[^\s()]+@[^\s()]+/g, (email) => directory.get(toLowerTrimmed(email)) ?? email)
}
