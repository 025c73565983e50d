import type { Follower } from '../contract'
import type { Report } from '../live/Feed'
import { pathOf, type Address } from '../storage/address'
import { scopeSqlOf } from '../storage/Layouts'
import { SqlFailure, type Sql } from '../storage/sql'
import type { Writes } from './Writes'

const documentsAtOnce = 200

/** One pass over each collection for all its followers. Copies that are right already are not written again. */
export async function renewCopies(
  followers: readonly Follower[],
  { sql, writes, report }: { sql: Sql; writes: Writes; report: Report },
): Promise<void> {
  for (const collection of new Set(followers.map((follower) => follower.collection))) {
    const ofCollection = followers.filter((follower) => follower.collection === collection)
    const renew = (address: Address) =>
      writes
        .commit({ rights: null, writes: [], renewal: { path: pathOf(address), followers: ofCollection } })
        .catch((error: unknown) => {
          if (error instanceof SqlFailure) throw error
          report(error, `renewing the copies of ${address.collection}/${address.id}`)
        })

    let last: Address | undefined = { collection: '', id: '' }
    while (last) {
      const page: Address[] = await sql<Address>(
        `select collection, id from documents where ${scopeSqlOf(collection)} and (collection, id) > ($1, $2)
         order by collection, id limit ${documentsAtOnce}`,
        [last.collection, last.id],
      )
      await Promise.all(page.map(renew))
      last = page[documentsAtOnce - 1]
    }
  }
}
