/*
 * Loads what the results of one office are computed from, unless the memory still holds a recent
 * copy. Five reads run side by side, and their outcomes are folded into one record in which a
 * failure becomes a code or a flag. The calls are read only after leads, former sales and people
 * have arrived; then the finished record is offered to the memory.
 */
import { isCountedClient } from '@/core/leads/leadVocabulary'
import { soldAtExchange } from '@/core/leads/marketLeads'
import {
  formerSalesCollection,
  leadsCollection,
  organizationPath,
  dataPath,
  usersCollection,
} from '@/core/database/paths'
import type { FormerSales, Lead, LeadFields } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { type Database, readDocument, readList, readLongList, where } from '@/platform/database'
import { readOfficeGoals } from '../goals/goals'
import { loadCalls } from '../loadCalls'
import { callsNeededFrom } from '../team/periods'
import { type DaneBiura, freshOfficeData, rememberOfficeData } from './officeCache'

interface OfficeRequest {
  db: Database
  orgId: string
  teraz: number
  /** Reads anew what is still remembered. */
  wymus?: boolean
}

/**
 * Spread into new records, which then share these very lists, so a list must be replaced and not
 * changed in place.
 */
export const emptyOffice: DaneBiura = {
  org: null,
  ludzie: [],
  karty: [],
  sprzedazGieldy: [],
  zdarzenia: [],
  cele: [],
  blad: '',
  bladTrackera: false,
  bladCelow: false,
}

/** All that the results of one office need. A read that failed is told in `blad`, never thrown. */
export async function wczytajDaneBiura({ db, orgId, teraz, wymus = false }: OfficeRequest): Promise<DaneBiura> {
  const known = wymus ? null : freshOfficeData(orgId)
  if (known) return known

  const ofOffice = [where('orgId', '==', orgId)]
  // allSettled waits for all five, so one refused read leaves the answers of the others usable.
  const [org, ludzie, karty, sprzedazGieldy, cele] = await Promise.allSettled([
    readDocument<Organization>(db, organizationPath(orgId)),
    readList<UserProfile>(db, dataPath(usersCollection), ofOffice),
    readLongList<LeadFields>(db, [leadsCollection], ofOffice),
    readList<FormerSales>(db, [formerSalesCollection], [soldAtExchange(orgId)]),
    readOfficeGoals(db, orgId),
  ])
  const dane: DaneBiura = {
    ...emptyOffice,
    org: valueOf(org, null),
    ludzie: valueOf(ludzie, []).map(({ id, email, name, displayName, role, createdAt, isBlocked, blockedAt }) => ({
      id,
      email: email || '',
      name: name || displayName || '',
      role: role || '',
      orgId,
      createdAt: createdAt || null,
      isBlocked,
      blockedAt,
    })),
    karty: valueOf<Lead[]>(karty, []).filter(isCountedClient),
    sprzedazGieldy: valueOf(sprzedazGieldy, []),
    cele: valueOf(cele, []),
    bladCelow: cele.status === 'rejected',
    blad: failureOf(karty, 'klienci') || failureOf(sprzedazGieldy, formerSalesCollection) || failureOf(ludzie, 'users'),
  }
  // Leaves without being remembered. Refused goals do not stop the load here; they only set
  // `bladCelow`, which later keeps the record out of the memory.
  if (dane.blad) return dane

  try {
    dane.zdarzenia = await loadCalls(db, { orgId, since: callsNeededFrom(teraz, -1) })
  } catch (error) {
    console.warn('[Struktura] Tracker', orgId, errorMessage(error))
    dane.bladTrackera = true
  }
  // Failed calls do not prevent this, so such a record is served until it expires or a load is
  // forced.
  rememberOfficeData(orgId, dane)
  return dane
}

function valueOf<T>(outcome: PromiseSettledResult<T>, fallback: T): T {
  return outcome.status === 'fulfilled' ? outcome.value : fallback
}

/**
 * `place` steps in when the error has no code, so that a rejection does not look like success.
 */
function failureOf(outcome: PromiseSettledResult<unknown>, place: string): string {
  return outcome.status === 'rejected' ? errorCode(outcome.reason) || place : ''
}
