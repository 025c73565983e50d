// A director's screens load whole offices; what was loaded is kept in memory for a while.
import { minutaMs } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import type { CelSprzedazy } from '@/core/records/goal'
import type { CallEvent, FormerSales, Lead } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { OsobaBiura } from '../statistics'

export interface DaneBiura {
  org: Stored<Organization> | null
  ludzie: OsobaBiura[]
  /** Without deleted and hidden leads. */
  karty: Lead[]
  /** To clients whom the exchange has taken. */
  sprzedazGieldy: Stored<FormerSales>[]
  zdarzenia: CallEvent[]
  cele: CelSprzedazy[]
  /** The code of the read that failed; empty when people and leads were read. */
  blad: string
  /** The calls could not be read; the rest can be used. */
  bladTrackera: boolean
  /** The same of the goals: nobody may set new ones over those that he does not see. */
  bladCelow: boolean
}

export const czasPamieciBiuraMs = 10 * minutaMs

const pamiecDanychBiura = new Map<string, { at: number; dane: DaneBiura }>()

export function freshOfficeData(orgId: string, now = Date.now()): DaneBiura | null {
  const entry = pamiecDanychBiura.get(orgId)
  return entry && now - entry.at < czasPamieciBiuraMs ? entry.dane : null
}

/** After a load. One without clients or goals is not kept, so the next screen tries again. */
export function rememberOfficeData(orgId: string, dane: DaneBiura, now = Date.now()): void {
  if (!dane.blad && !dane.bladCelow) pamiecDanychBiura.set(orgId, { at: now, dane })
}

/** After a save. The rest of the data is as old as it was, so the entry does not get younger. */
export function reviseOfficeData(orgId: string, change: (dane: DaneBiura) => DaneBiura): void {
  const entry = pamiecDanychBiura.get(orgId)
  if (entry) rememberOfficeData(orgId, change(entry.dane), entry.at)
}

/** At sign-out: the next person at this device may not see them. */
export function forgetOfficeData(): void {
  pamiecDanychBiura.clear()
}
