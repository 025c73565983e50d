// The mark that the needs analysis was made in the insurer's system or on his form.
import { toLowerTrimmed } from '@/core/contact/emails'
import { dzienZTekstu } from '@/core/leads/needsState'
import { leadPath } from '@/core/database/paths'
import type { NeedsSummary } from '@/core/records/lead'
import { nowIso, warsawToday } from '@/core/time/today'
import { type Database, updateDocument } from '@/platform/database'

type DrukTU = NonNullable<NeedsSummary['drukTU']>

export function nowyDrukTU(day: string | null | undefined, email: string, now = new Date()): DrukTU {
  return { data: dzienZTekstu(day) || warsawToday(now), kiedy: nowIso(now), przez: toLowerTrimmed(email) }
}

/** Null takes the mark away. */
export function zapiszDrukTU(db: Database, leadId: string, mark: DrukTU | null): Promise<void> {
  return updateDocument(db, leadPath(leadId), { 'analizaPotrzeb.drukTU': mark })
}
