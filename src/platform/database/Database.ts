import { DatabaseError } from '@/core/database/documents'
import { leadCopies } from './leadCopies'
import { publicUrl } from '@/core/settings'
import { isNativeApp } from '../device'
import { deleteCopies } from './deleteCopies'
import { tell } from './errors'
import { LateNews } from './LateNews'
import { within } from './pacing'
import { Session } from './Session'
import { pageStorage } from './storageNames'
import type { DatabaseAccount, DatabaseOptions, LateArrival, LateRefusal, Stop } from './types'

const lastSendingMs = 3000

/** The handle that outlives sign-ins. It does nothing until it is given an account. */
export class Database {
  readonly kind = 'database'
  private current: Session | null = null
  private lastUid?: string
  private closing: Promise<unknown> = Promise.resolve()
  private isOnline?: boolean
  private readonly connectionHandlers = new Set<(isOnline: boolean) => void>()
  readonly lateRefusals = new LateNews<LateRefusal>()
  readonly lateArrivals = new LateNews<LateArrival>()
  private readonly restoreHandlers = new Set<() => void>()
  private accountIsKnown = () => {}
  private readonly firstAccount = new Promise<void>((resolve) => (this.accountIsKnown = resolve))

  constructor(private readonly options: () => DatabaseOptions) {}

  /** Calls come out of this in the order in which they went in. */
  async session(): Promise<Session> {
    await this.firstAccount
    const session = this.current
    await session?.ready
    if (!session || session.connection.isEnded) throw new DatabaseError('unauthenticated')
    return session
  }

  setAccount(account: DatabaseAccount | null): void {
    this.accountIsKnown()
    if (account && account.uid === this.current?.uid) return this.current.connection.changeToken(account.token)
    this.endSession(new DatabaseError('unauthenticated'))
    if (!account) return
    this.lastUid = account.uid
    this.current = new Session(this.options(), account, {
      onConnectionChange: (isOnline) => this.connectionChanged(isOnline),
      onLateRefusal: (refusal) => this.lateRefusals.tell(refusal),
      onLateArrival: (arrival) => this.lateArrivals.tell(arrival),
      onSignedOutElsewhere: () => {
        this.endSession(new DatabaseError('unauthenticated'))
        account.onSignedOutElsewhere?.()
      },
      onRestore: () => this.restoreHandlers.forEach((handler) => tell(handler, undefined)),
    })
  }

  /** What is left in the queue after a last try to send it. */
  async unsent(): Promise<number> {
    const session = this.current
    const lastWrites = async () => {
      await this.session().catch(() => {})
      await session?.queue.sent()
    }
    if (session) await within(lastSendingMs, lastWrites())
    return session?.queue.length ?? 0
  }

  async clearCache(isQueueToo: boolean): Promise<void> {
    if (!isQueueToo) await this.unsent()
    this.accountIsKnown()
    this.endSession()
    await this.closing
    const { storageName } = this.options()
    if (storageName) await deleteCopies(storageName, this.lastUid, isQueueToo)
  }

  onConnectionChange(handler: (isOnline: boolean) => void): Stop {
    this.connectionHandlers.add(handler)
    if (this.isOnline !== undefined) tell(handler, this.isOnline)
    return () => void this.connectionHandlers.delete(handler)
  }

  onRestore(handler: () => void): Stop {
    this.restoreHandlers.add(handler)
    return () => void this.restoreHandlers.delete(handler)
  }

  private endSession(error?: DatabaseError): void {
    const session = this.current
    this.current = null
    this.isOnline = undefined
    this.lateRefusals.forget()
    this.lateArrivals.forget()
    if (session) this.closing = Promise.all([this.closing, session.close(error)])
  }

  private connectionChanged(isOnline: boolean): void {
    if (isOnline === this.isOnline) return
    this.isOnline = isOnline
    for (const handler of this.connectionHandlers) tell(handler, isOnline)
  }
}

/** The page's database. */
export const db = new Database(() => ({
  address: isNativeApp() ? publicUrl : (globalThis.location?.origin ?? publicUrl),
  storageName: pageStorage,
  withoutCopy: isNativeApp(),
  lightCopies: leadCopies,
}))

/** A further client, for tests and benchmarks. `setDatabaseAccount(db, null)` ends all that it has running. */
export function createDatabase(options: DatabaseOptions): Database {
  return new Database(() => options)
}

/** `platform/accounts` calls this whenever the signed-in account or its token changes; null when signed out. */
export function setDatabaseAccount(db: Database, account: DatabaseAccount | null): void {
  db.setAccount(account)
}

/**
 * For signing out, while the token still holds: sends what it can of the queue, ends all listening in every tab and
 * deletes the copy. What stays unsent goes out at the same person's next sign-in, unless it is to be deleted too.
 */
export function clearDatabaseCache(db: Database, isQueueToo = false): Promise<void> {
  return db.clearCache(isQueueToo)
}

/** How many writes the server has not taken, also after a last try to send them. */
export function countUnsent(db: Database): Promise<number> {
  return db.unsent()
}

/** For work that has a way of its own without a connection. */
export async function isOffline(db: Database): Promise<boolean> {
  return (await db.session()).connection.state === 'offline'
}

/** Tells the present state too, as soon as it is known. */
export function onConnectionChange(db: Database, handler: (isOnline: boolean) => void): Stop {
  return db.onConnectionChange(handler)
}

/** The write is already taken back on screen. What was refused before anybody listened goes to the first handler. */
export function onLateRefusal(db: Database, handler: (refusal: LateRefusal) => void): Stop {
  return db.lateRefusals.listen(handler)
}

/** What was written without a connection is stored now, perhaps on a record that others have changed meanwhile. */
export function onLateArrival(db: Database, handler: (arrival: LateArrival) => void): Stop {
  return db.lateArrivals.listen(handler)
}

/** An earlier state was restored on the server. The lists follow by themselves. */
export function onRestore(db: Database, handler: () => void): Stop {
  return db.onRestore(handler)
}
