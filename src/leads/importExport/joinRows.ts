// Lists of insurers have a row for each policy. Here they become clients, some of whom are known already.
import {
  addMarks,
  compare,
  differ,
  goesOnWith,
  hasContact,
  isOfContact,
  likenessOfNamesakes,
  type Marks,
  marksOf,
  noMarks,
  sharedKeys,
} from '@/core/leads/clientMarks'
import { KnownClients, surest } from '@/core/leads/knownClients'
import { namesAgree } from '@/core/people/people'
import { clientPolicies, isGroupClient } from '@/core/policies/policies'
import { areSameNumbered, findSamePolicy, isNumberedYearOf, termsOf } from '@/core/policies/policyLikeness'
import type { LoadedLead } from '@/core/records/lead'
import type { HandedOver } from './handedOver'
import type { ImportedClient, ImportedRow } from './importedRow'
import { withPremiumOnce } from './jointPolicies'
import { takenOverIn } from './takenOver'

interface Person extends Pick<ImportedClient, 'rows' | 'known'> {
  marks: Marks
  isArchived?: boolean
}

export interface JoinedList {
  clients: ImportedClient[]
  /** Rows of clients whom a colleague looks after now. */
  handedOver: ImportedRow[]
  /** Those with a policy that the colleague's card lacks. */
  newPolicies: ImportedRow[]
}

const byLine = (a: ImportedRow, b: ImportedRow) => a.line - b.line

/** Whoever lies in the archive is known too. */
export async function joinRows(
  rows: readonly ImportedRow[],
  leads: readonly LoadedLead[],
  findHandedOver: (rows: readonly ImportedRow[]) => Promise<HandedOver>,
): Promise<JoinedList> {
  const marksOfRows = new Map(
    rows.map((one) => [one, marksOf(one.row, one.row.leadId, one.policy ? [one.policy] : [])]),
  )
  const told = (row: ImportedRow) => marksOfRows.get(row)!
  const foundBy = new Map<ImportedRow, ImportedRow['foundBy']>()
  const people = new KnownClients<Person>(marksOfRows.values())
  const give = (row: ImportedRow, person: Person) => {
    person.rows.push(row)
    people.add(person, told(row))
  }

  const cards = leads.map((lead): Person => {
    return { known: lead, rows: [], marks: marksOf(lead, lead.id), isArchived: lead.deleted }
  })
  for (const card of cards) people.add(card)
  tellNamesakesApart(people, marksOfRows)
  const firmOf = firmsAmong(cards)
  const left = rows.filter((row) => {
    const namesake = people.find(told(row))
    const firm = namesake && firmOf(row, told(row), namesake)
    if (firm) {
      foundBy.set(row, 'otherName')
      // His own name stays that of his own card.
      firm.rows.push(row)
      return false
    }
    const card = namesake ?? people.findRenamed(told(row))
    if (card && !namesake) foundBy.set(row, 'otherName')
    if (card) give(row, card)
    return !card
  })
  const { gone, unclear, withPolicy } = await findHandedOver(left)

  // The list may have another number of theirs than the colleague's card, and a second policy.
  const ofColleagues = [...gone].map((row) => {
    const person: Person = { rows: [], marks: noMarks() }
    give(row, person)
    return person
  })
  const strangers: Person[] = []
  const open = left.filter((row) => !gone.has(row))
  // Those first that tell most: the others may have something in common with them.
  for (const row of open.toSorted((a, b) => told(b).keys.size - told(a).keys.size)) {
    const person = people.find(told(row)) ?? { rows: [], marks: noMarks() }
    if (!person.known && person.rows.length === 0) strangers.push(person)
    give(row, person)
  }
  const namesakes = new Map<string, Person[]>()
  for (const one of strangers) namesakes.set(one.marks.names[0], [...(namesakes.get(one.marks.names[0]) ?? []), one])
  for (const some of namesakes.values()) {
    const ofAgent = people.named(some[0].marks).filter(({ known }) => known)
    for (const row of joinNamesakes(ofAgent, some)) foundBy.set(row, 'nameAlone')
  }

  // Whoever could be a colleague's client by now is no new one, unless something else tells of him too.
  const [theirs, his] = [true, false].map((isTheirs) =>
    strangers.filter(({ rows: some }) => some.every((row) => unclear.has(row)) === isTheirs),
  )
  const rowsOfOthers = [...ofColleagues, ...theirs].flatMap((one) => one.rows).sort(byLine)
  const isNewPolicy = (row: ImportedRow) => !!row.policy && !withPolicy.has(row)
  const handedOver = rowsOfOthers.filter((row) => !isNewPolicy(row))
  const found = [...cards.filter((one) => one.rows.length > 0), ...his]
  const isOfOther = policiesOfOthers(found, people, told)
  const clients = found.map((person): ImportedClient => {
    const { known, marks } = person
    const otherCards = people.alike(marks).filter((one) => one !== person)
    return {
      known,
      rows: person.rows
        .sort(byLine)
        .map((row) => ({ ...row, foundBy: foundBy.get(row), isOfOther: isOfOther(row, person) })),
      elsewhere: otherCards.flatMap((card) => clientPolicies(card.known)),
      hasNamesake: !known && people.named(marks).some((one) => one.known),
    }
  })
  const isOfGroup = ({ policy }: ImportedRow) => {
    const { number, insurer, kind } = termsOf(policy!)
    return kind === 'group' || people.having(`policy ${number} ${insurer}`).length > fewHolders
  }
  clients.sort((a, b) => byLine(a.rows[0], b.rows[0]))
  const takenOver = takenOverIn(clients)
  if (takenOver.size > 0) for (const client of clients) for (const row of client.rows) row.takenOver = takenOver
  return {
    clients: withPremiumOnce(clients, [...withPolicy], isOfGroup),
    handedOver,
    newPolicies: rowsOfOthers.filter(isNewPolicy),
  }
}

/**
 * Father and son may have one name and home, and the list may name the son first. So a card without a birthday gets that of
 * whoever has one of its policies, which may have been sold without its number, or else of him against whom nothing on it
 * speaks.
 */
function tellNamesakesApart(people: KnownClients<Person>, marksOfRows: ReadonlyMap<ImportedRow, Marks>): void {
  const birthdays = new Map<string, Set<string>>()
  for (const { names, born } of marksOfRows.values()) {
    for (const day of born) birthdays.set(names[0], (birthdays.get(names[0]) ?? new Set()).add(day))
  }
  const ofSeveral = [...marksOfRows].filter(
    ([, { names, born }]) => born.length > 0 && birthdays.get(names[0])!.size > 1,
  )

  const hasPolicy = (row: Marks, { marks }: Person) =>
    sharedKeys(row, marks).some((key) => !isOfContact(key)) || goesOnWith(row, marks)
  const hasSale = (_row: Marks, { known }: Person, { policy }: ImportedRow) =>
    !!policy && !!findSamePolicy(clientPolicies(known), policy)
  const agrees = (row: Marks, { marks }: Person) => compare({ ...row, keys: new Set() }, marks) === 'unclear'
  for (const isHis of [hasPolicy, hasSale, agrees]) {
    for (const [row, marks] of ofSeveral) {
      const card = people.find(marks)
      if (card?.marks.born.length === 0 && isHis(marks, card, row)) card.marks.born.push(...marks.born)
    }
  }
}

/**
 * Insurers often list what a sole trader's firm has, or a club, under the name of whoever speaks for it. He may be a client
 * himself: then its tax number tells which card is meant, or the policy that goes on.
 */
function firmsAmong(cards: readonly Person[]) {
  const contactsOf = ({ phone, email, nip }: Marks) => [...phone, ...email, ...nip]
  const firms = new Map<string, Person[]>()
  for (const card of cards) {
    if (card.isArchived || !card.known || !isGroupClient(card.known)) continue
    for (const contact of contactsOf(card.marks)) firms.set(contact, [...(firms.get(contact) ?? []), card])
  }
  return ({ row, policy }: ImportedRow, told: Marks, himself: Person): Person | undefined => {
    if (firms.size === 0 || !policy) return undefined
    const tells = (key: string) => key.startsWith('nip ') || key.startsWith('number ')
    const evidence = ({ marks }: Person) =>
      sharedKeys(told, marks).filter(tells).length + (goesOnWith(told, marks) ? 1 : 0)
    const speaksFor = ({ known, marks }: Person) =>
      !differ(told, marks, 'nip') &&
      [known!.name, known!.contactPerson, known!.managerName].some((name) => !!name && namesAgree(name, row.name))
    const his = new Set([told, himself.marks].flatMap(contactsOf).flatMap((contact) => firms.get(contact) ?? []))
    return [...his].find((firm) => firm !== himself && speaksFor(firm) && evidence(firm) > evidence(himself))
  }
}

/** Beyond this nobody is told by his name alone. */
const mostNamesakes = 50
const fewHolders = 5

/**
 * Those of one name who share nothing and don't differ are one, if on neither side somebody else could be the other. Gives
 * the rows that found their client so.
 */
function joinNamesakes(cards: readonly Person[], strangers: readonly Person[]): ImportedRow[] {
  const marked = strangers.filter(({ marks }) => hasContact(marks))
  if (cards.length + marked.length > mostNamesakes) return []
  const joined: ImportedRow[] = []
  const people = new Set([...cards, ...marked])
  const whoCouldBe = (one: Person) =>
    [...people].filter(
      (other) => other !== one && !(one.known && other.known) && compare(one.marks, other.marks) === 'unclear',
    )
  const likeness = (one: Person, other: Person) => likenessOfNamesakes(one.marks, other.marks)

  for (const one of new Set([...marked, ...strangers])) {
    people.delete(one)
    const other = surest(whoCouldBe(one), (person) => likeness(one, person))
    const isRival = (third: Person) =>
      likeness(third, other!) >= likeness(one, other!) && compare(third.marks, one.marks) === 'other'
    if (!other || whoCouldBe(other).some(isRival)) {
      people.add(one)
      continue
    }
    joined.push(...one.rows)
    other.rows.push(...one.rows.splice(0))
    addMarks(other.marks, one.marks)
  }
  return joined
}

/**
 * Tells which rows bring somebody a policy that stands on one other person's card. It stays there alone, unless the list
 * names both with it, as it does with couples. What several people have is a group's.
 */
function policiesOfOthers(found: readonly Person[], people: KnownClients<Person>, told: (row: ImportedRow) => Marks) {
  const keyOf = (row: ImportedRow) => [...told(row).keys].find((key) => key.startsWith('policy ')) ?? ''
  const listed = new Map(found.map((person) => [person, new Set(person.rows.map(keyOf))]))
  return (row: ImportedRow, person: Person): boolean => {
    const key = keyOf(row)
    const holders = people.having(key)
    if (holders.length > fewHolders) return false
    const isHolder = ({ known }: Person) =>
      clientPolicies(known).some((policy) => {
        const [whole, one] = [termsOf(policy), termsOf(row.policy!)]
        return areSameNumbered(whole, one) || isNumberedYearOf(one, whole)
      })
    const [holder, ...others] = holders.filter((one) => one !== person && !one.isArchived && isHolder(one))
    // All who hold it have that in common, so they must have one name too.
    const isOnePerson = others.every(
      ({ marks }) =>
        marks.names.some((name) => holder.marks.names.includes(name)) && compare(marks, holder.marks) === 'same',
    )
    return !!holder && isOnePerson && !listed.get(holder)?.has(key)
  }
}
