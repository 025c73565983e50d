// A small world for the store's tests: notes that belong to people, whose rights stand in documents.
import Fastify from 'fastify'
import type { Pool } from 'pg'
import { allOf, anyOf, DatabaseError, documentId, not, where, type Data } from '@/core/database/documents'
import type { CollectionLayout, Documents, Follower, Rights } from '../contract'
import { openDocumentStore } from '../openDocumentStore'
import { serveDatabase } from '../serveDatabase'
import { WireClient } from './WireClient'

export const notes = ['notes']

export const sampleLayouts: CollectionLayout[] = [
  { collection: 'notes', keys: ['owner', 'topic', 'rank', 'secret'], indexes: [['topic', 'rank']] },
]

/** `people/<uid>`; the uid is also the token. */
export interface Person {
  /** Whose notes he reads beside his own. */
  reads?: string[]
  /** Whose notes he gets without their `secret`. */
  glimpses?: string[]
  /** When `reads` ends. */
  until?: number
  isHeld?: boolean
}

/**
 * Works out the rights as of the moment of the call. With `until` a second ahead, `reads` counts
 * and the rights are valid until then; worked out again afterwards, `reads` is empty and they have
 * no end. A person in both `reads` and `glimpses` is read whole, as trimming leaves out what
 * `whole` covers.
 */
export function rightsOf(uid: string, person: Person = {}): Rights {
  const { glimpses = [], until = Infinity, isHeld = false } = person
  const reads = until > Date.now() ? (person.reads ?? []) : []
  const whole = where('owner', 'in', [uid, ...reads])
  const glimpsed = where('owner', 'in', glimpses)
  const read: Rights['read'] = ([collection]) => collection === 'notes' && anyOf(whole, glimpsed)
  return {
    uid,
    read,
    count: read,
    readOnce: async () => false,
    trimming: ([collection]) =>
      collection === 'notes'
        ? {
            key: 'glimpse',
            appliesTo: allOf(glimpsed, not(whole)),
            hiddenFields: ['secret'],
            // Has to drop the same field that `hiddenFields` names; the note itself is not
            // changed.
            copy: ({ secret: _secret, ...rest }) => rest,
          }
        : null,
    isHeld: () => isHeld,
    writesWait: isHeld,
    // Lets every collection through, because `checkWrite` decides: only notes, and only one's own
    // both before and after. A missing note counts as one's own, so creating and deleting pass.
    mayWriteIn: () => true,
    async checkWrite({ path, before, after }) {
      const isOwn = (note: Data | null) => !note || note.owner === uid
      if (path[0] !== 'notes' || !isOwn(before) || !isOwn(after)) throw new DatabaseError('permission-denied')
      return after
    },
    dependsOn: [{ collection: ['people'], where: where(documentId, '==', uid) }],
    validUntil: until > Date.now() ? until : Infinity,
  }
}

/**
 * Without a document in `people` there are no rights, and the result is null.
 */
async function identify(documents: Documents, uid: string): Promise<Rights | null> {
  const person = await documents.find<Person>(['people', uid])
  return person && rightsOf(uid, person)
}

export type SampleServer = Awaited<ReturnType<typeof startSampleServer>>

export async function startSampleServer(pool: Pool, followers: Follower[] = []) {
  const store = await openDocumentStore({ pool, layouts: sampleLayouts, followers, log: { error() {} } })
  const app = Fastify()
  serveDatabase(app, { store, identify: (token) => identify(store.asServer, token) })
  // Port 0 lets the system choose a free one, so servers of several tests can run side by side.
  const url = await app.listen({ port: 0, host: '127.0.0.1' })
  return {
    store,
    documents: store.asServer,
    url,
    connect: (uid: string) => WireClient.connect(url, uid),
    async close() {
      // The app closes first, as its connections still use the store.
      await app.close()
      await store.close()
    },
  }
}
