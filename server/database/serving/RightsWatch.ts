import type { Identify, Rights } from '../contract'
import { concerns, FilterIndex } from '../live/FilterIndex'
import type { Engine } from '../openDocumentStore'
import { collectionText } from '../storage/address'
import type { Change } from '../storage/StoredDocument'

const longestTimerMs = 2 ** 31 - 1
const shortestTimerMs = 50

export interface WatchedRights {
  rights: Rights
  release(): void
}

/** Works out the rights behind a token and says when they may no longer hold. */
export class RightsWatch {
  private readonly index = new FilterIndex<() => void>()

  constructor(
    private readonly engine: Engine,
    private readonly identify: Identify,
  ) {}

  /** Must see changes before any list does, so that nothing new reaches who has just lost the right to it. */
  check(changes: Change[]): void {
    for (const onOutdated of new Set(changes.flatMap((change) => this.index.concernedBy(change)))) onOutdated()
  }

  /** Null for a token that is not valid. `onOutdated` may be called until `release` is. */
  async watch(token: string, onOutdated: () => void): Promise<WatchedRights | null> {
    const { feed, reads } = this.engine
    const meanwhile: Change[][] = []
    const stopListening = feed.listen((changes) => meanwhile.push(changes))
    try {
      for (;;) {
        const rights = await this.identify(token)
        if (!rights) return null
        const grounds = rights.dependsOn.map(({ collection, where }) => ({
          collection: collectionText(collection),
          filter: reads.filter(collection, where),
        }))
        // What they depend on is known only now, and may have changed while they were read.
        const shakes = (change: Change) =>
          grounds.some(({ collection, filter }) => collection === change.collection && concerns(filter, change))
        if (meanwhile.splice(0).flat().some(shakes)) continue

        const removals = grounds.map(({ collection, filter }) => this.index.add(collection, filter, onOutdated))
        const lastsMs = Math.min(Math.max(rights.validUntil - Date.now(), shortestTimerMs), longestTimerMs)
        const timer = setTimeout(onOutdated, lastsMs).unref()
        const release = () => {
          clearTimeout(timer)
          for (const remove of removals) remove()
        }
        return { rights, release }
      }
    } finally {
      stopListening()
    }
  }
}
