// Lists of insurers have a row for each policy. Here they become clients, some of whom are known already.
import {
  areAlike,
  areTwoPeople,
  couldBeOne,
  hasMarks,
  knownBy,
  type KnownBy,
  markKinds,
  marksOf,
  nameKey,
  policyNumberKey,
  sharedKinds,
  sharesAny,
} from '@/core/leads/clientMarks'
import { clientPolicies } from '@/core/policies/policies'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { type ImportedRow, joinedRow } from './importedRow'
import { isRenewal, policyLikeness } from './joinPolicies'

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

interface Card extends KnownBy {
  lead: LoadedLead
  person?: Person
}

interface Person extends ImportedClient, KnownBy {
  card?: Card
}

/** Whoever lies in the archive is known too, and comes after all others of his name. */
export function joinRows(rows: readonly ImportedRow[], leads: readonly LoadedLead[]): ImportedClient[] {
  const byName = new Map<string, { rows: ImportedRow[]; cards: Card[] }>()
  const ofName = ({ name }: LeadFields) => {
    const key = nameKey(name)
    const known = byName.get(key) ?? { rows: [], cards: [] }
    byName.set(key, known)
    return known
  }
  for (const one of rows) ofName(one.row).rows.push(one)
  for (const lead of leads) ofName(lead).cards.push({ lead, ...knownBy(lead) })
  return [...byName.values()]
    .flatMap(({ rows, cards }) => (rows.length > 0 ? namesakes(rows, cards) : []))
    .sort((a, b) => a.rows[0].line - b.rows[0].line)
}

function namesakes(rows: readonly ImportedRow[], cards: readonly Card[]): ImportedClient[] {
  const cardsBy = new Map<string, Card[]>()
  for (const card of cards) for (const link of linksOf(card)) addTo(cardsBy, link, card)
  const ofList = cards.filter(({ lead }) => !lead.deleted)
  const archived = cards.filter(({ lead }) => lead.deleted)
  const people = peopleOf(rows, ofList)
  const linkedTo = (person: Person) => [...new Set(linksOf(person).flatMap((link) => cardsBy.get(link) ?? []))]

  for (const isArchived of [false, true]) {
    pairByLinks(people, (person) => linkedTo(person).filter(({ lead }) => lead.deleted === isArchived))
  }
  joinRenewals(people, ofList)
  for (const some of [ofList, archived]) pairLastTwo(people, some)
  pairUnmarked(people, ofList)
  joinRenewals(people, ofList)
  joinFurtherPolicies(people, ofList)

  const left = ofList.filter(({ person }) => !person)
  const withRows = people.filter(({ rows }) => rows.length > 0)
  return withRows.map((person) => {
    const { rows, card } = person
    const others = linkedTo(person).filter((one) => one !== card)
    return {
      rows,
      known: card?.lead,
      elsewhere: others.filter((one) => !areTwoPeople(one, person)).flatMap(({ lead }) => clientPolicies(lead)),
      isUnclear:
        person.isUnclear ||
        (!card && (left.some((one) => couldBeOne(person, one)) || others.some((one) => holdsPolicyOf(one, person)))),
      hasNamesake: !card && cards.length > 0,
    }
  })
}

/** Rows are one person when they share a mark or a policy, unless each has a card of its own. */
function peopleOf(rows: readonly ImportedRow[], cards: readonly Card[]): Person[] {
  const people: Person[] = []
  const peopleBy = new Map<string, Person[]>()
  const ownCardOf = ownCards(cards, rows.length)
  for (const imported of rows) {
    const number = imported.policy && policyNumberKey(imported.policy)
    const told = { marks: marksOf(imported.row), numbers: new Set(number ? [number] : []) }
    const card = ownCardOf(told, imported.policy)
    // Two people may stand on one card, as father and son do.
    const own = card?.person && areTwoPeople(card.person, told) ? undefined : card
    const links = linksOf(told)
    const linksTo = new Map<Person, number>()
    for (const person of links.flatMap((link) => peopleBy.get(link) ?? [])) {
      if (!(own && person.card) && !areTwoPeople(person, told)) linksTo.set(person, (linksTo.get(person) ?? 0) + 1)
    }
    const [linked] = [...linksTo].reduce<[Person?, number?]>((a, b) => (b[1] > (a[1] ?? 0) ? b : a), [])
    const person: Person = own?.person ?? linked ?? { ...told, rows: [], elsewhere: [] }
    if (person.rows.length === 0) people.push(person)
    if (own) pair(person, own)
    person.rows.push(imported)
    if (number) person.numbers.add(number)
    for (const kind of markKinds) person.marks[kind] = [...new Set([...person.marks[kind], ...told.marks[kind]])]
    for (const link of links) if (!peopleBy.get(link)?.includes(person)) addTo(peopleBy, link, person)
  }
  return people
}

/** Beyond this nobody's list has that many people of one name without anything that tells them apart. */
const mostCompared = 100_000

/**
 * Whose row is it? His who holds its policy's number, else the only one with the same marks. An earlier reading may have
 * known no marks at all: then it is his who holds such a policy.
 */
function ownCards(cards: readonly Card[], rowCount: number) {
  const holders = new Map<string, Card[]>()
  const alike = new Map<string, Card[]>()
  for (const card of cards) {
    for (const number of card.numbers) addTo(holders, number, card)
    if (hasMarks(card)) addTo(alike, JSON.stringify(card.marks), card)
  }
  const isFew = cards.length * rowCount <= mostCompared
  const policies = isFew ? cards.flatMap((card) => clientPolicies(card.lead).map((policy) => ({ card, policy }))) : []
  const taken = new Set<Policy>()

  return (told: KnownBy, policy: Policy | null): Card | undefined => {
    const ofNumber = [...told.numbers].flatMap((number) => holders.get(number) ?? [])
    const [holder] = ofNumber
      .filter((card) => !areTwoPeople(card, told))
      .sort((a, b) => sharedKinds(b, told) - sharedKinds(a, told))
    const [twin, ...others] = alike.get(JSON.stringify(told.marks)) ?? []
    if (holder || (twin && others.length === 0)) return holder ?? twin
    const open = policy ? policies.filter((one) => !taken.has(one.policy) && areAlike(told, one.card)) : []
    const such = open.map((one) => ({ ...one, likeness: policyLikeness(one.policy, policy!) }))
    const most = Math.max(0, ...such.map(({ likeness }) => likeness))
    const best = such.filter(({ likeness }) => likeness > 0 && likeness === most)
    const [first, ...rest] = best.sort((a, b) => Number(hasMarks(a.card)) - Number(hasMarks(b.card)))
    if (!first || (hasMarks(told) && rest.some(({ card }) => card !== first.card))) return undefined
    taken.add(first.policy)
    return first.card
  }
}

function pair(person: Person, card: Card): void {
  person.card = card
  card.person = person
}

const withoutCard = (people: readonly Person[]) => people.filter(({ card, rows }) => !card && rows.length > 0)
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
  if (areTwoPeople(person, card)) return holds ? 0.5 : 0
  return sharedKinds(person, card) + (holds ? holdsPolicy : 0)
}

function pairLastTwo(people: readonly Person[], cards: readonly Card[]): void {
  const [person, ...others] = withoutCard(people)
  const [card, ...otherCards] = withoutPerson(cards)
  if (person && card && others.length + otherCards.length === 0 && couldBeOne(person, card)) pair(person, card)
}

/** Several of whom neither side knows more than the name stand for one another, one by one. */
function pairUnmarked(people: readonly Person[], cards: readonly Card[]): void {
  const unmarked = new Set(withoutPerson(cards).filter((card) => !hasMarks(card)))
  for (const person of withoutCard(people).filter((one) => !hasMarks(one))) {
    const bringsPolicy = person.rows.some(({ policy }) => policy)
    const { address, stickyNote, message } = joinedRow(person.rows)
    const isAlike = ({ lead }: Card) =>
      (lead.address ?? '') === address && (lead.stickyNote ?? '') === stickyNote && (lead.message ?? '') === message
    const open = [...unmarked].filter(({ lead }) => !bringsPolicy || clientPolicies(lead).length === 0)
    const card = open.find(isAlike) ?? open[0]
    if (!card) continue
    unmarked.delete(card)
    pair(person, card)
    person.isUnclear = !bringsPolicy
  }
}

const isPolicyAlone = (person: Person) => !hasMarks(person) && person.rows.some(({ policy }) => policy)

/** A policy without any mark is of him whose policy it renews. */
function joinRenewals(people: readonly Person[], cards: readonly Card[]): void {
  if (cards.length * people.length > mostCompared) return
  for (const person of withoutCard(people).filter(isPolicyAlone)) {
    const renewed = cards.filter((card) => {
      const old = [...clientPolicies(card.lead), ...policiesOf(card.person)]
      return policiesOf(person).some((policy) => old.some((one) => isRenewal(one, policy)))
    })
    if (renewed.length === 1) joinTo(renewed[0], person)
  }
}

/** Else it is of the only client of that name. */
function joinFurtherPolicies(people: readonly Person[], cards: readonly Card[]): void {
  for (const person of withoutCard(people).filter(isPolicyAlone)) {
    if (cards.length === 1) joinTo(cards[0], person)
    else person.isUnclear = cards.length > 0
  }
}

function joinTo(card: Card, person: Person): void {
  if (card.person) card.person.rows.push(...person.rows.splice(0))
  else pair(person, card)
}

function policiesOf(person: Person | undefined): Policy[] {
  return person?.rows.flatMap(({ policy }) => policy ?? []) ?? []
}

const policyLink = (number: string) => `policy ${number}`

function linksOf({ marks, numbers }: KnownBy): string[] {
  return [...markKinds.flatMap((kind) => marks[kind].map((mark) => `${kind} ${mark}`)), ...[...numbers].map(policyLink)]
}

function holdsPolicyOf(card: Card, person: Person): boolean {
  return sharesAny([...person.numbers], [...card.numbers])
}

function addTo<Key, Item>(lists: Map<Key, Item[]>, key: Key, item: Item): void {
  const list = lists.get(key)
  if (list) list.push(item)
  else lists.set(key, [item])
}
