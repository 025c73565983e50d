// Who is online: every open page writes a heartbeat, and nobody signs off.
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, presenceCollection, presencePath } from '@/core/database/paths'
import type { PresenceRecord } from '@/core/records/messages'
import { isRealOfficeId } from '@/core/people/roles'
import { longestLine } from '@/core/limits/textLimits'
import { nowIso } from '@/core/time/today'
import { type Database, readList, setDocument, where } from '@/platform/database'

/**
 * Five minutes count as online and ten as recent. The poll interval of two and a half minutes fits
 * twice into the online window.
 */
export const presenceOnlineWindowMs = 300_000
export const presenceRecentWindowMs = 600_000
export const statusPollIntervalMs = 150_000

const longestName = 200

export interface PresentPerson {
  email?: string | null
  name?: string | null
  avatarUrl?: string | null
  orgId?: string | null
}

/** By lower-case e-mail. */
export type PresenceByEmail = Record<string, PresenceRecord>

/**
 * A missing or unreadable time parses to NaN, and a comparison with NaN is false, so such a person
 * counts as offline. A heartbeat 299,999 ms old is still active; one of 300,000 ms is not.
 */
export function isPresenceActive(lastActive: string | null | undefined, now = Date.now()): boolean {
  return now - Date.parse(lastActive ?? '') < presenceOnlineWindowMs
}

/**
 * The name falls back to the address and is cut to 200 characters. An office that is not set
 * leaves the field out altogether instead of storing null.
 */
export function buildPresenceRecord(person: PresentPerson, now = Date.now()): PresenceRecord {
  const email = toLowerTrimmed(person.email)
  return {
    email,
    lastActive: nowIso(now),
    name: (person.name || email).slice(0, longestName),
    avatarUrl: person.avatarUrl?.slice(0, longestLine) || null,
    ...(person.orgId && { orgId: person.orgId }),
  }
}

export async function writePresence(db: Database, person: PresentPerson): Promise<void> {
  const record = buildPresenceRecord(person)
  // The address is the key of the document, so a person without one writes nothing. Each later
  // heartbeat goes to the same path.
  if (record.email) await setDocument(db, presencePath(record.email), record)
}

export function presenceByEmail(records: readonly PresenceRecord[]): PresenceByEmail {
  // Records without an address or a time are dropped. Should two share an address after
  // lower-casing, the later one in the list wins.
  const whole = records.filter(({ email, lastActive }) => email && lastActive)
  return Object.fromEntries(whole.map((record) => [toLowerTrimmed(record.email), record]))
}

/** Who was seen lately: in the office, or everywhere for a super administrator, who may also ask for all (`pelna`). */
export async function fetchPresence(
  db: Database,
  { orgId, superAdmin = false, pelna = false }: { orgId?: string | null; superAdmin?: boolean; pelna?: boolean },
  now = Date.now(),
): Promise<PresenceByEmail> {
  // Without a real office there is nothing to narrow the query by, so an ordinary user gets an
  // empty result and no query is made.
  if (!superAdmin && !isRealOfficeId(orgId)) return {}
  // Times are compared in the form nowIso gives, the same form the heartbeat is written in.
  const seenLately = where('lastActive', '>=', nowIso(now - presenceRecentWindowMs))
  const everywhere = pelna ? [] : [seenLately]
  // "pelna" has an effect only for a super administrator; for others the limits of office and time
  // both stay.
  const constraints = superAdmin ? everywhere : [where('orgId', '==', orgId ?? ''), seenLately]
  return presenceByEmail(await readList<PresenceRecord>(db, dataPath(presenceCollection), constraints))
}
