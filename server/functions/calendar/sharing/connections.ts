// A person's consent that we write into his outside calendar, from asking for it to giving it back.
import { symmetricDecrypt, symmetricEncrypt } from 'better-auth/crypto'
import { minutaMs } from '@/core/time/days'
import { where, type Writer } from '@/core/database/documents'
import type { PushStatus } from '@/core/records/calendarSharing'
import { enqueue } from '../../../jobs/frame/enqueue'
import type { CalendarGrant } from '../../../providers/contract'
import type { Services } from '../../../services'
import type { Sharing } from './sharingSettings'
import { digestOf, newToken } from './tokens'

export const connectionsCollection = 'calendar_grants'
const consentsCollection = 'calendar_consents'
const consentMs = 15 * minutaMs

/** Under the owner's e-mail, which is what calendar items know of him. */
export interface Connection extends Sharing {
  encryptedGrant: string
  googleEmail: string
  status: PushStatus
  ostatniaSynchronizacja: string | null
  /** What stands in the outside calendar: by event id, the digest of what was sent. */
  sent: Record<string, string>
  /** A push waits in the queue. */
  isQueued: boolean
  /** A push is under way, at most until then. */
  busyUntil: number
}

interface AskedConsent {
  stateHash: string
  expiresAt: number
  sharing: Sharing
}

export const connectionPath = (email: string) => [connectionsCollection, email]
export const askedConsentPath = (uid: string) => [consentsCollection, uid]

const returnAddress = ({ settings }: Services) => `${settings.PUBLIC_URL}/kalendarz/zgoda`

export function queuePush(writer: Writer, email: string, runAt?: number): void {
  enqueue(writer, 'calendarPush', { email }, runAt)
}

export async function grantOf({ secret }: Services, { encryptedGrant }: Connection): Promise<CalendarGrant> {
  return JSON.parse(await symmetricDecrypt({ key: secret, data: encryptedGrant }))
}

/** Gives the address of the consent page. */
export async function askConsent(services: Services, sharing: Sharing, now = Date.now()): Promise<string> {
  const state = newToken()
  const address = services.providers.calendar.consentUrl(state, returnAddress(services))
  const asked: AskedConsent = { stateHash: digestOf(state), expiresAt: now + consentMs, sharing }
  await services.documents.set(askedConsentPath(sharing.uid), asked)
  return address
}

/** Who was sent to the consent page with this state. It tells only once. */
export async function takeAskedConsent({ documents }: Services, state: string, now = Date.now()) {
  const stateHash = digestOf(state)
  const [found] = await documents.list([consentsCollection], [where('stateHash', '==', stateHash)])
  if (!found) return null
  return documents.transaction(async (tx) => {
    const asked = await tx.find<AskedConsent>(askedConsentPath(found.id))
    if (asked?.stateHash !== stateHash) return null
    tx.delete(askedConsentPath(found.id))
    return asked.expiresAt > now ? asked.sharing : null
  })
}

export async function connect(services: Services, sharing: Sharing, code: string): Promise<void> {
  const grant = await services.providers.calendar.exchangeCode(code, returnAddress(services))
  const connection: Connection = {
    ...sharing,
    encryptedGrant: await symmetricEncrypt({ key: services.secret, data: JSON.stringify(grant) }),
    googleEmail: grant.email,
    status: 'aktywne',
    ostatniaSynchronizacja: null,
    sent: {},
    isQueued: true,
    busyUntil: 0,
  }
  await services.documents.batch((batch) => {
    batch.set(connectionPath(sharing.email), connection)
    queuePush(batch, sharing.email)
  })
}

/** The grant is forgotten even when the service cannot be told: nothing more must be sent. */
export async function disconnect(services: Services, connection: Connection): Promise<void> {
  await services.documents.delete(connectionPath(connection.email))
  try {
    await services.providers.calendar.revoke(await grantOf(services, connection))
  } catch {
    services.log.warn({ uid: connection.uid }, 'calendar grant forgotten but not revoked')
  }
}
