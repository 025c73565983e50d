// By what two records are told to be about one client, or about two of one name.
import { addressesIn } from '../contact/emails'
import { foldAccents, foldForMatch } from '../texts/foldText'
import { phoneDigits, phoneKeys } from '../contact/phoneNumbers'
import { commonFirstNames, isFirm } from '../people/firstNames'
import { foldName, spellingsOf } from '../people/nameSpelling'
import { clientPolicies } from '../policies/policies'
import { type PolicyTerms, termsOf } from '../policies/policyLikeness'
import type { LeadFields } from '../records/lead'
import { birthDay } from '../time/readTimes'

/** What a record tells of its client, or several do. */
export interface Marks {
  names: string[]
  /** "phone 600100200", "number a1". Two records of one name with one in common are of one client. */
  keys: Set<string>
  /** His phone, birthday and a first name, "person 600100200 1980-01-05 ewa": they stay his when his surname changes. */
  people: string[]
  /** What can tell namesakes apart. */
  phone: string[]
  email: string[]
  nip: string[]
  born: string[]
  addresses: string[]
  /** These only choose among namesakes. */
  hints: Set<string>
  /** What is insured, and since when: "pzu nnw 2026-09-01". */
  covers: Set<string>
  isFirm: boolean
}

const contactFields = ['phone', 'email', 'nip', 'born', 'addresses'] as const

/** "Lis Sp. z o.o." is "LIS SP Z OO" elsewhere. A name with an umlaut has a key for each spelling. */
export function nameKeys(name: string | undefined): string[] {
  const plain = foldName(name).replace(/[."'„”]/g, '')
  return spellingsOf(plain).map((spelling) =>
    spelling
      .split(/[\s,–-]+/)
      .filter(Boolean)
      .sort()
      .join(' '),
  )
}

/** All words of both, in any order. */
export function isSameFullName(one: string | undefined, other: string | undefined): boolean {
  const keys = nameKeys(other)
  return nameKeys(one).some((key) => keys.includes(key))
}

const wordsInAddresses = new Set('ul ulica al aleja os osiedle pl plac m lok lokal mieszkanie nr'.split(' '))

/** "ul. Długa 5 m. 2, 45-001 Opole" is "Opole, Długa 5/2" elsewhere. */
function addressWords(address: string | undefined): string[] {
  const words = foldAccents(address)
    .replace(/\b\d\d-\d{3}\b/g, ' ')
    .match(/\d+|\p{L}+/gu)
  return [...new Set(words)].filter((word) => !wordsInAddresses.has(word)).sort()
}

export function noMarks(): Marks {
  return {
    names: [],
    people: [],
    keys: new Set(),
    phone: [],
    email: [],
    nip: [],
    born: [],
    addresses: [],
    hints: new Set(),
    covers: new Set(),
    isFirm: false,
  }
}

export function marksOf(lead: LeadFields, id = '', policies = clientPolicies(lead)): Marks {
  const born = birthDay(lead.birthdate)
  const words = addressWords(lead.address)
  const contact = {
    phone: phoneKeys(lead.phone),
    email: addressesIn(lead.email),
    nip: [phoneDigits(lead.nip)].filter(Boolean),
    born: born ? [born] : [],
    addresses: words.length > 0 ? [words.join(' ')] : [],
  }
  const terms = policies.map(termsOf)
  const ofContact = contactFields.flatMap((field) => contact[field].map((mark) => `${field} ${mark}`))
  // A town alone tells nobody.
  const keys = [...ofContact, ...terms.flatMap(keysOfPolicy)].filter((key) => /\d|@/.test(key))
  const names = nameKeys(lead.name)
  return {
    names,
    people: born
      ? names.flatMap(firstNamesIn).flatMap((first) => contact.phone.map((phone) => `person ${phone} ${born} ${first}`))
      : [],
    ...contact,
    keys: new Set(id ? [...keys, `id ${id}`] : keys),
    hints: new Set([
      ...[...words, ...[lead.stickyNote, lead.message, lead.needs].map(foldForMatch)].filter(Boolean),
      // What a renewal has in common with the old policy.
      ...terms
        .filter(({ start, number }) => start || !number)
        .map(({ insurer, product, start }) => `${insurer} ${product} ${start.slice(5)}`),
    ]),
    covers: new Set(
      terms.flatMap(({ insurer, product, start }) => (product && start ? `${insurer} ${product} ${start}` : [])),
    ),
    isFirm: isFirm(lead.name ?? ''),
  }
}

function keysOfPolicy({ number, insurer, product, start, premium }: PolicyTerms): string[] {
  const terms = start && premium ? [insurer, product, start, premium].join(' ') : ''
  return number
    ? [`number ${number}`, `policy ${number} ${insurer}`, `terms ${terms}`]
    : [`terms ${terms}`, `unnumbered ${terms}`]
}

const firstNamesIn = (name: string) => name.split(' ').filter((word) => commonFirstNames.has(word))

/** What only one client has, whatever his name. */
export function ownKeys({ keys }: Marks): string[] {
  return [...keys].filter((key) => key.startsWith('policy ') || key.startsWith('nip ') || key.startsWith('id '))
}

/**
 * Whether these are two people, whose number may be one. Twins have all in common but their first names, and a surname such
 * as "Adam" looks like one. A mere "Kowalski" may be Jan Kowalski, but not Anna Kowalska.
 */
export function areNamedApart({ names: some }: Pick<Marks, 'names'>, { names: others }: Pick<Marks, 'names'>): boolean {
  const wordsOf = (name: string) => name.split(' ').filter(Boolean)
  return some.every((one) =>
    others.every((other) => {
      const [words, otherWords] = [wordsOf(one), wordsOf(other)]
      const own = words.filter((word) => !otherWords.includes(word))
      const theirs = otherWords.filter((word) => !words.includes(word))
      const shareNothing = own.length === words.length
      const isTold = shareNothing || [...own, ...theirs].some((word) => commonFirstNames.has(word))
      return own.length > 0 && theirs.length > 0 && isTold
    }),
  )
}

export function isOfContact(key: string): boolean {
  return contactFields.some((field) => key.startsWith(`${field} `))
}

/** Under which he is found by such a key. */
export function indexedKeys(marks: Marks): string[] {
  return [...ownKeys(marks), ...[...marks.keys].filter((key) => key.startsWith('number '))]
}

/** As another record has it: policies are compared by their terms only where one of them has no number. */
export function soughtKey(key: string): string {
  if (key.startsWith('terms ')) return key.replace('terms', 'unnumbered')
  return key.startsWith('unnumbered ') ? key.replace('unnumbered', 'terms') : key
}

export function addMarks(known: Marks, told: Marks): void {
  for (const key of told.keys) known.keys.add(key)
  for (const hint of told.hints) known.hints.add(hint)
  for (const cover of told.covers) known.covers.add(cover)
  known.isFirm ||= told.isFirm
  for (const field of ['names', 'people', ...contactFields] as const) {
    for (const mark of told[field]) if (!known[field].includes(mark)) known[field].push(mark)
  }
}

export function hasContact(marks: Marks): boolean {
  return contactFields.some((field) => marks[field].length > 0)
}

export function differ(one: Marks, other: Marks, field: 'phone' | 'email' | 'nip' | 'born'): boolean {
  return one[field].length > 0 && other[field].length > 0 && !one[field].some((mark) => other[field].includes(mark))
}

export function sharedKeys({ keys: some }: Marks, { keys: others }: Marks): string[] {
  const [few, many] = some.size < others.size ? [some, others] : [others, some]
  return [...few].filter((key) => many.has(soughtKey(key)))
}

/** Of two records with one name. */
export function compare(one: Marks, other: Marks): 'same' | 'other' | 'unclear' {
  const shared = sharedKeys(one, other)
  if (shared.some((key) => key.startsWith('id '))) return 'same'
  if (differ(one, other, 'nip') || differ(one, other, 'born')) return 'other'
  if (shared.length > 0) return 'same'
  if (liveApart(one, other)) return 'other'
  const isReachedElsewhere = differ(one, other, 'phone') || differ(one, other, 'email')
  return isReachedElsewhere && !mayHaveNewSpeaker(one, other) ? 'other' : 'unclear'
}

/** For whoever chooses the adviser after the client: his own card of that person, where he has one. */
export function cardOfAdviser<L extends LeadFields & { id: string }>(
  adviserUid: string,
  leadId: string,
  leads: readonly L[],
): string {
  const lead = leads.find(({ id }) => id === leadId)
  if (!lead || !adviserUid || lead.agentUid === adviserUid) return leadId
  const marks = marksOf(lead)
  const isHis = (one: L) => one.agentUid === adviserUid && !one.deleted && isSameFullName(one.name, lead.name)
  return leads.find((one) => isHis(one) && compare(marksOf(one), marks) !== 'other')?.id ?? leadId
}

/** Whether the one has next year's policy of what the other has insured. */
export function goesOnWith({ covers }: Marks, { covers: former }: Marks): boolean {
  const yearBefore = (cover: string) => cover.replace(/\d{4}(?=-\d\d-\d\d$)/, (year) => String(Number(year) - 1))
  return [...covers].some((cover) => former.has(yearBefore(cover)))
}

/**
 * Somebody else may speak for a firm or a club by now, of whom its insurer's list doesn't know. Two schools of one name are
 * insured at one time.
 */
function mayHaveNewSpeaker(one: Marks, other: Marks): boolean {
  if (!one.isFirm || [...one.covers].some((cover) => other.covers.has(cover))) return false
  return goesOnWith(one, other) || goesOnWith(other, one)
}

/** "Opole" may be "Opole, Leśna 1". */
function liveApart({ addresses: some }: Marks, { addresses: others }: Marks): boolean {
  const isWithin = (address: string, other: string) => {
    const words = other.split(' ')
    return address.split(' ').every((word) => words.includes(word))
  }
  const agree = (one: string) => others.some((other) => isWithin(one, other) || isWithin(other, one))
  return some.length > 0 && others.length > 0 && !some.some(agree)
}

/** How well two go together who can be told neither to be one nor to be two. */
export function likenessOfNamesakes(one: Marks, other: Marks): number {
  const shared = [...one.hints].filter((hint) => other.hints.has(hint)).length
  return shared + (hasContact(one) || hasContact(other) ? 0 : 0.5)
}
