import { arrayUnion, DatabaseError } from '@/core/database/documents'
import { leadPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import { type Database, newDocumentId, runBatch, runTransaction } from '@/platform/database'
import { changesOfKnown, importedLead, type Importer, type KnownClientChanges, type Owner } from './importedLead'
import type { ImportedClient } from './importedRow'
import { joinPolicies } from './joinPolicies'

const clientsInBatch = 100

/** Gives those that were not written. A refused batch is halved until only the refused are left. */
async function store(clients: ImportedClient[], write: (some: ImportedClient[]) => Promise<void>, atOnce = 1) {
  const refused: ImportedClient[] = []
  async function attempt(some: ImportedClient[]): Promise<void> {
    try {
      await write(some)
    } catch (error) {
      const isOffline = error instanceof DatabaseError && error.code === 'unavailable'
      if (some.length === 1 || isOffline) {
        console.error('Błąd importu:', error)
        refused.push(...some)
        return
      }
      const middle = Math.ceil(some.length / 2)
      await attempt(some.slice(0, middle))
      await attempt(some.slice(middle))
    }
  }
  let begun = 0
  async function storeRest(): Promise<void> {
    while (begun < clients.length) await attempt(clients.slice(begun, (begun += clientsInBatch)))
  }
  await Promise.all(Array.from({ length: atOnce }, storeRest))
  return refused
}

/** What is written depends on the cards as they are now: somebody may have filled them meanwhile. */
async function complete(
  database: Database,
  clients: ImportedClient[],
  importer: Importer,
  done: Map<ImportedClient, KnownClientChanges>,
): Promise<void> {
  const changes = await runTransaction(database, async (tx) => {
    const paths = clients.map(({ known }) => leadPath(known!.id))
    const stored = await Promise.all(paths.map((path) => tx.read<Lead>(path)))
    return clients.map((client, place) => {
      const change = changesOfKnown(stored[place], client, importer)
      if (change.fields) tx.update(paths[place], { ...change.fields, history: arrayUnion(...change.entries) })
      return change
    })
  })
  clients.forEach((client, place) => done.set(client, changes[place]))
}

/** An archived client stays as he is: his `policies` tell what he would get. */
type Fate = 'new' | 'changed' | 'unchanged' | 'archived' | 'refused'

/** With what he got of what his rows tell. */
export interface SettledClient extends ImportedClient, Omit<KnownClientChanges, 'fields' | 'entries'> {
  fate: Fate
}

/** Gives each client with what became of him. */
export async function storeClients(
  database: Database,
  clients: readonly ImportedClient[],
  importer: Importer,
  owner: Owner,
): Promise<SettledClient[]> {
  const changes = new Map<ImportedClient, KnownClientChanges>()
  for (const client of clients) {
    if (client.known && !client.known.deleted) changes.set(client, changesOfKnown(client.known, client, importer))
  }
  const added = clients.filter(({ known }) => !known)
  const lacking = clients.filter((client) => changes.get(client)?.fields)
  const refused = new Set([
    ...(await store(added, (some) =>
      runBatch(database, (batch) =>
        some.forEach((client) => batch.create(leadPath(newDocumentId()), importedLead(client, importer, owner))),
      ),
    )),
    // Each batch reads before it writes: meanwhile another one can be stored.
    ...(await store(lacking, (some) => complete(database, some, importer, changes), 2)),
  ])

  function fateOf(client: ImportedClient): Fate {
    if (refused.has(client)) return 'refused'
    if (!client.known) return 'new'
    if (client.known.deleted) return 'archived'
    return changes.get(client)?.fields ? 'changed' : 'unchanged'
  }
  return clients.map((client) => {
    const { contact = {}, request = '', note = '', policies } = changes.get(client) ?? {}
    const joined = policies ?? joinPolicies(client.known ?? {}, client.rows, client.elsewhere)
    return { ...client, fate: fateOf(client), contact, request, note, policies: joined }
  })
}
