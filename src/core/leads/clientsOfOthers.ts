// Which rows of a list are of clients whom a colleague looks after.
import type { Policy } from '../records/policy'
import { compare, type Marks } from './clientMarks'
import type { KnownClients } from './knownClients'

export interface ClientOfOther {
  marks: Marks
  /** Whether his card has that policy, as far as whoever reads the list may know. */
  holds: (policy: Policy) => boolean
}

/** The places of the rows. */
export interface RowsOfOthers {
  /** Of clients whom a colleague has. */
  gone: number[]
  /** They could be. */
  unclear: number[]
  /** Of the first, those whose policy stands on the colleague's card. */
  withPolicy: number[]
}

export function findRowsOfOthers<Client extends ClientOfOther>(
  clients: KnownClients<Client>,
  rows: readonly { marks: Marks; policy?: Policy | null }[],
): RowsOfOthers & { found: Set<Client> } {
  const found = new Set<Client>()
  const places: RowsOfOthers = { gone: [], unclear: [], withPolicy: [] }
  for (const [place, { marks, policy }] of rows.entries()) {
    const [client = clients.findRenamed(marks), ...others] = clients.alike(marks)
    if (client) {
      found.add(client)
      places.gone.push(place)
      if (policy && [client, ...others].some(({ holds }) => holds(policy))) places.withPolicy.push(place)
    } else if (clients.named(marks).some((one) => compare(marks, one.marks) === 'unclear')) places.unclear.push(place)
  }
  return { ...places, found }
}
