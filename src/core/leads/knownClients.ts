import {
  addMarks,
  areNamedApart,
  compare,
  differ,
  indexedKeys,
  isOfContact,
  likenessOfNamesakes,
  type Marks,
  ownKeys,
  sharedKeys,
  soughtKey,
} from './clientMarks'

interface Known {
  marks: Marks
  isArchived?: boolean
}

/** Up to so many of one name are compared one by one; beyond, only those who share a key. */
const fewNamesakes = 20

/** Clients, among whom it finds the one of whom a row of a list tells. */
export class KnownClients<Client extends Known> {
  private readonly byName = new Map<string, Client[]>()
  private readonly byKey = new Map<string, Client[]>()
  private readonly namesInList = new Map<string, string[]>()

  constructor(list: Iterable<Marks>) {
    for (const marks of list) for (const key of indexedKeys(marks)) put(this.namesInList, key, marks.names[0])
  }

  /** Somebody new, or what else is told of one who is here. */
  add(client: Client, told: Marks = client.marks): void {
    if (told !== client.marks) addMarks(client.marks, told)
    for (const name of told.names) put(this.byName, name, client)
    const isOneOfMany = this.named(told).length > fewNamesakes
    for (const key of isOneOfMany ? told.keys : indexedKeys(told)) put(this.byKey, key, client)
    for (const key of told.people) put(this.byKey, key, client)
  }

  named({ names }: Marks): readonly Client[] {
    const [some = [], ...others] = names.flatMap((name) => (this.byName.has(name) ? [this.byName.get(name)!] : []))
    return others.length > 0 ? [...new Set([some, ...others].flat())] : some
  }

  /** By a key such as "policy a1 pzu", whatever his name. */
  having(key: string): readonly Client[] {
    return under(this.byKey, key)
  }

  /** The client of that name who shares most with a row. */
  find(told: Marks): Client | undefined {
    const alike = this.alike(told)
    const open = alike.filter((one) => !one.isArchived || !alike.some((other) => isBackAs(other, one, told)))
    return surest(open, ({ marks }) => {
      const shared = sharedKeys(told, marks).reduce((sum, key) => sum + weightOf(key), 0)
      // An earlier reading may have made him of such a row: then nothing else is known of him.
      const hasMore = [...marks.keys].some((key) => !key.startsWith('id ') && !told.keys.has(soughtKey(key)))
      return shared + (hasMore ? 0 : 0.5) + likenessOfNamesakes(told, marks) / 1000
    })
  }

  /** All who are the same person under that name. */
  alike(told: Marks): Client[] {
    const namesakes = this.named(told)
    const some = new Set(namesakes.slice(0, fewNamesakes))
    if (namesakes.length > fewNamesakes) {
      for (const key of told.keys) {
        for (const client of this.having(soughtKey(key)))
          if (client.marks.names.some((name) => told.names.includes(name))) some.add(client)
      }
    }
    return [...some].filter(({ marks }) => compare(told, marks) === 'same')
  }

  /** The client of another name who alone has what can only be one client's. */
  findRenamed(told: Marks): Client | undefined {
    for (const key of [...ownKeys(told), ...told.people]) {
      const isPerson = key.startsWith('person')
      const holders = isPerson || under(this.namesInList, key).length === 1 ? this.having(key) : []
      const current = holders.filter(({ isArchived }) => !isArchived)
      const [client, ...others] = current.length > 0 ? current : holders
      if (!client || others.length > 0) continue
      const { marks } = client
      if (isPerson && areNamedApart(marks, told)) continue
      // Whoever has bought the car may go on with its policy.
      const isSold =
        key.startsWith('policy') && (['phone', 'nip', 'born'] as const).some((one) => differ(marks, told, one))
      if (!isSold && !marks.names.some((name) => told.names.includes(name))) return client
    }
    return undefined
  }
}

/**
 * Whoever lies in the archive and has a new card is found there, though the old one knows more of him: only what stands on
 * the old one alone stays with it.
 */
function isBackAs(card: Known, archived: Known, told: Marks): boolean {
  const inCommon = ({ marks }: Known) => sharedKeys(told, marks).filter((key) => !isOfContact(key)).length
  return !card.isArchived && compare(card.marks, archived.marks) === 'same' && inCommon(card) >= inCommon(archived)
}

/** A family may share phone and address, but hardly a policy. */
function weightOf(key: string): number {
  return key.startsWith('id ') ? 100 : key.startsWith('number ') ? 2 : 1
}

/** The first of those who weigh most, the archive last. Nobody when they are two people, as father and son are. */
export function surest<Client extends Known>(
  clients: readonly Client[],
  weigh: (client: Client) => number,
): Client | undefined {
  if (clients.length < 2) return clients[0]
  const weights = clients.map(weigh)
  const highest = weights.reduce((a, b) => Math.max(a, b))
  const most = clients.filter((_, place) => weights[place] === highest)
  const current = most.filter(({ isArchived }) => !isArchived)
  const [first, ...others] = current.length > 0 ? current : most
  return others.some((other) => compare(first.marks, other.marks) === 'other') ? undefined : first
}

/** An insurer's own list often doesn't name him: a policy is the same if one side lacks him. */
function under<Item>(lists: Map<string, Item[]>, key: string): readonly Item[] {
  const [kind, number, insurer] = key.split(' ')
  if (kind !== 'policy') return lists.get(key) ?? []
  const keys = insurer ? [key, `policy ${number} `] : [`number ${number}`]
  const [some = [], ...others] = keys.flatMap((one) => (lists.has(one) ? [lists.get(one)!] : []))
  return others.length > 0 ? [...new Set([some, ...others].flat())] : some
}

function put<Item>(lists: Map<string, Item[]>, key: string, item: Item): void {
  const list = lists.get(key)
  if (!list) lists.set(key, [item])
  else if (!list.includes(item)) list.push(item)
}
