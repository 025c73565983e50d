/*
 * Adds one entry to the login history, with the name and office that the profile holds at that
 * moment. A failed read or write rejects, so the caller decides whether that matters.
 */
import { loginHistoryCollection, userPath } from '@/core/database/paths'
import type { LoginHistoryEntry, UserProfile } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { nowIso } from '@/core/time/today'
import type { Documents } from '../database/contract'

/** `device` is what is known of where it happened. */
export async function addLoginHistory(
  documents: Documents,
  type: LoginHistoryEntry['type'],
  { uid, email }: { uid: string; email: string },
  device: { origin: string; userAgent?: string; appVersion?: string; platform?: string },
): Promise<void> {
  const profile = await documents.find<UserProfile>(userPath(uid))
  const person = { uid, email, orgId: officeIdOf(profile), name: profile?.name ?? email }
  const entry: LoginHistoryEntry = { ...person, type, timestamp: nowIso() }
  // `entry` comes last, so nothing in `device` can replace the uid, type or time.
  await documents.add([loginHistoryCollection], { ...device, ...entry })
}
