// Lists of insurers have a row for each policy. Here they become clients, some of whom are known already.
import { addressesIn } from '@/core/emails'
import { foldAccents } from '@/core/foldText'
import { phoneDigits, phoneKeys } from '@/core/phoneNumbers'
import { clientPolicies } from '@/core/policies/policies'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { leadingDateParts } from '@/core/time/readTimes'
import { type ImportedRow, joinedRow } from './importedRow'
import { joinPolicies, numberKey } from './joinPolicies'
import { dayOfSerial } from './readRow'

export interface ImportedClient {
  rows: ImportedRow[]
  known?: LoadedLead
  /** The policies on further cards of his. */
  elsewhere: Policy[]
  /** He could be any of several clients, of whom `known` is one, or somebody new. */
  isUnclear?: boolean
  /** He has the name of one of the agent's clients, and nothing else of him. */
  hasNamesake?: boolean
}

const kinds = ['phone', 'email', 'nip', 'born'] as const
type Marks = Record<(typeof kinds)[number], string[]>

interface Known {
  marks: Marks
  /** Of his policies. */
  numbers: Set<string>
}

interface Card extends Known {
  lead: LoadedLead
  person?: Person
}

interface Person extends ImportedClient, Known {
  /** The only client with all marks of one of his rows, and no others. */
  twin?: Card
  card?: Card
}

/** Whoever lies in the archive is known too, and comes after all others of his name. */
export function joinRows(rows: readonly ImportedRow[], leads: readonly LoadedLead[]): ImportedClient[] {
  const byName = new Map<string, { rows: ImportedRow[]; cards: Card[] }>()
  const ofName = ({ name }: LeadFields) => {
    const key = foldAccents(name).split(/\s+/).filter(Boolean).sort().join(' ')
    const known = byName.get(key) ?? { rows: [], cards: [] }
    byName.set(key, known)
    return known
  }
  for (const one of rows) ofName(one.row).rows.push(one)
  for (const lead of leads) {
    const numbers = new Set(clientPolicies(lead).map(numberKey).filter(Boolean))
    ofName(lead).cards.push({ lead, marks: marksOf(lead), numbers })
  }
  return [...byName.values()]
    .flatMap(({ rows, cards }) => (rows.length > 0 ? namesakes(rows, cards) : []))
    .sort((a, b) => a.rows[0].line - b.rows[0].line)
}

function namesakes(rows: readonly ImportedRow[], cards: readonly Card[]): ImportedClient[] {
  const cardsBy = new Map<string, Card[]>()
  for (const card of cards) for (const link of linksOf(card)) addTo(cardsBy, link, card)
  const people = peopleOf(rows, cards, cardsBy)
  const linkedTo = (person: Person) => [...new Set(linksOf(person).flatMap((link) => cardsBy.get(link) ?? []))]
  const ofList = cards.filter(({ lead }) => !lead.deleted)
  const archived = cards.filter(({ lead }) => lead.deleted)

  for (const isArchived of [false, true]) {
    pairByLinks(people, (person) => linkedTo(person).filter(({ lead }) => lead.deleted === isArchived))
  }
  pairByPolicies(people, ofList)
  for (const some of [ofList, archived]) pairLastTwo(people, some)
  pairUnmarked(people, ofList)

  const left = ofList.filter(({ person }) => !person)
  return people.map((person) => {
    const { rows, card } = person
    const others = linkedTo(person).filter((one) => one !== card)
    return {
      rows,
      known: card?.lead,
      elsewhere: others.filter((one) => !differ(one, person)).flatMap(({ lead }) => clientPolicies(lead)),
      isUnclear: card
        ? person.isUnclear
        : left.some((one) => couldBeOne(person, one)) || others.some((one) => holdsPolicyOf(one, person)),
      hasNamesake: !card && cards.length > 0,
    }
  })
}

/** Rows are one person when they share a mark, a policy, or a client who holds the policies of both. */
function peopleOf(
  rows: readonly ImportedRow[],
  cards: readonly Card[],
  cardsBy: ReadonlyMap<string, Card[]>,
): Person[] {
  const keyOf = (marks: Marks) => JSON.stringify(marks)
  const cardsAlike = new Map<string, Card[]>()
  for (const card of cards.filter(hasMarks)) addTo(cardsAlike, keyOf(card.marks), card)
  const people: Person[] = []
  const peopleBy = new Map<string | Card, Person[]>()
  for (const imported of rows) {
    const number = imported.policy && numberKey(imported.policy)
    const told = { marks: marksOf(imported.row), numbers: new Set(number ? [number] : []) }
    const [twin, ...others] = cardsAlike.get(keyOf(told.marks)) ?? []
    const own = others.length === 0 ? twin : undefined
    const links = [...linksOf(told), ...((number && cardsBy.get(policyLink(number))) || [])]
    const linksTo = new Map<Person, number>()
    for (const person of links.flatMap((link) => peopleBy.get(link) ?? [])) {
      const isOther = own && person.twin && person.twin !== own
      if (!isOther && !differ(person, told)) linksTo.set(person, (linksTo.get(person) ?? 0) + 1)
    }
    let [person] = [...linksTo].reduce<[Person | undefined, number]>((a, b) => (b[1] > a[1] ? b : a), [undefined, 0])
    if (!person) {
      person = { ...told, rows: [], elsewhere: [] }
      people.push(person)
    }
    person.twin ??= own
    person.rows.push(imported)
    if (number) person.numbers.add(number)
    for (const kind of kinds) person.marks[kind] = [...new Set([...person.marks[kind], ...told.marks[kind]])]
    for (const link of links) if (!peopleBy.get(link)?.includes(person)) addTo(peopleBy, link, person)
  }
  return people
}

function pair(person: Person, card: Card): void {
  person.card = card
  card.person = person
}

const withoutCard = (people: readonly Person[]) => people.filter(({ card }) => !card)
const withoutPerson = (cards: readonly Card[]) => cards.filter(({ person }) => !person)

/** A client is the one who holds the person's policy, else who shares most with him. */
function pairByLinks(people: readonly Person[], linkedTo: (person: Person) => Card[]): void {
  const pairs = withoutCard(people).flatMap((person) => {
    const ofPerson = linkedTo(person).map((card) => ({ person, card, likeness: likeness(person, card) }))
    return ofPerson.filter((one) => one.likeness > 0).map((one) => ({ ...one, ofPerson }))
  })
  for (const { person, card, likeness, ofPerson } of pairs.sort((a, b) => b.likeness - a.likeness)) {
    if (person.card || card.person) continue
    const isRival = (one: (typeof ofPerson)[number]) =>
      one.card !== card && !one.card.person && one.likeness === likeness
    person.isUnclear = likeness < holdsPolicy && ofPerson.some(isRival)
    pair(person, card)
  }
}

const holdsPolicy = 10

/** A date of birth may have been mistyped, but a son may also stand on his father's policy. */
function likeness(person: Person, card: Card): number {
  const holds = holdsPolicyOf(card, person)
  if (differ(person, card)) return holds ? 0.5 : 0
  const shared = kinds.filter((kind) => isShared(person.marks[kind], card.marks[kind])).length
  return shared + (person.twin === card ? 0.5 : 0) + (holds ? holdsPolicy : 0)
}

/** Beyond this nobody's list has that many people of one name without anything that tells them apart. */
const mostCompared = 10_000

/** Where marks don't tell who is who, a policy without a number may. */
function pairByPolicies(people: readonly Person[], cards: readonly Card[]): void {
  const owners = withoutCard(people).filter(({ rows }) => rows.some(({ policy }) => policy))
  if (owners.length * withoutPerson(cards).length > mostCompared) return
  for (const person of owners) {
    const holders = withoutPerson(cards).filter(
      (card) => couldBeOne(person, card) && joinPolicies(clientPolicies(card.lead), person.rows).added.length === 0,
    )
    if (holders.length === 1 || (holders.length > 1 && !hasMarks(person))) pair(person, holders[0])
  }
}

function pairLastTwo(people: readonly Person[], cards: readonly Card[]): void {
  const [person, ...others] = withoutCard(people)
  const [card, ...otherCards] = withoutPerson(cards)
  if (person && card && others.length + otherCards.length === 0 && couldBeOne(person, card)) pair(person, card)
}

/** Several of whom neither side knows more than the name stand for one another, one by one. */
function pairUnmarked(people: readonly Person[], cards: readonly Card[]): void {
  const unmarked = new Set(withoutPerson(cards).filter((card) => !hasMarks(card)))
  for (const person of withoutCard(people)) {
    if (hasMarks(person) || person.rows.some(({ policy }) => policy)) continue
    const { address, stickyNote, message } = joinedRow(person.rows)
    const isAlike = ({ lead }: Card) =>
      (lead.address ?? '') === address && (lead.stickyNote ?? '') === stickyNote && (lead.message ?? '') === message
    const card = [...unmarked].find(isAlike) ?? [...unmarked][0]
    if (!card) return
    unmarked.delete(card)
    pair(person, card)
    person.isUnclear = true
  }
}

function couldBeOne(person: Person, card: Card): boolean {
  return (!hasMarks(person) || !hasMarks(card)) && !differ(person, card)
}

function marksOf({ phone, email, nip, birthdate }: LeadFields): Marks {
  const text = birthdate?.trim() ?? ''
  const born = leadingDateParts(dayOfSerial(text) || text)
  return {
    phone: phoneKeys(phone),
    email: addressesIn(email),
    nip: [phoneDigits(nip)].filter(Boolean),
    born: born ? [[born.year, born.month, born.day].join('-')] : [],
  }
}

const policyLink = (number: string) => `policy ${number}`

function linksOf({ marks, numbers }: Known): string[] {
  return [...kinds.flatMap((kind) => marks[kind].map((mark) => `${kind} ${mark}`)), ...[...numbers].map(policyLink)]
}

function hasMarks({ marks }: Pick<Known, 'marks'>): boolean {
  return kinds.some((kind) => marks[kind].length > 0)
}

function isShared(some: readonly string[], others: readonly string[]): boolean {
  return some.some((one) => others.includes(one))
}

function holdsPolicyOf(card: Card, person: Person): boolean {
  return isShared([...person.numbers], [...card.numbers])
}

/** Father and son often have one name and one phone. */
function differ({ marks: one }: Pick<Known, 'marks'>, { marks: other }: Pick<Known, 'marks'>): boolean {
  return (['nip', 'born'] as const).some(
    (kind) => one[kind].length > 0 && other[kind].length > 0 && !isShared(one[kind], other[kind]),
  )
}

function addTo<Key, Item>(lists: Map<Key, Item[]>, key: Key, item: Item): void {
  const list = lists.get(key)
  if (list) list.push(item)
  else lists.set(key, [item])
}
