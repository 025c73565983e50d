import { recordsIn } from '../database/storedValues'
import { msPerDay } from '../time/days'
import { newestEntryTime, toHistoryArray, whatOf } from './leadHistory'
import { odczytajCzasMs } from '../time/readTimes'
import { readMoney } from '../amounts/readAmounts'
import type { HistoryEntry, Lead, LeadFields } from '../records/lead'
import { statusSprzedana } from './leadVocabulary'

type SaleTimes = Pick<Lead, 'history' | 'soldAt' | 'createdAt' | 'dateAdded'>

/** When a lead was sold, by what older records hold. Only `core/policies/sales` asks it, for policies that don't tell. */
export function czasSprzedazy(lead: SaleTimes | null | undefined): number | null {
  if (!lead) return null
  return (
    newestEntryTime(recordsIn(toHistoryArray(lead.history)).filter(isSaleEntry)) ??
    odczytajCzasMs(lead.soldAt) ??
    odczytajCzasMs(lead.createdAt || lead.dateAdded)
  )
}

function isSaleEntry(entry: HistoryEntry): boolean {
  return !entry.deleted && whatOf(entry).includes('sold')
}

export type HorizonGroup = 'g0' | 'g3' | 'g6' | 'g12'

/** Now, within three months, within six, or later. */
export function horizonGroup({ state, start }: { state: string; start?: Date | null }, now = new Date()): HorizonGroup {
  if (state === 'now' || !start) return 'g0'
  const months = (start.getTime() - now.getTime()) / (30 * msPerDay)
  if (months <= 3) return 'g3'
  return months <= 6 ? 'g6' : 'g12'
}

type Premium = Pick<LeadFields, 'amount' | 'status' | 'premiumType'>

/** The amount of a sale is the year's total, however often it is paid. Any other is monthly unless it says otherwise. */
export function hasAnnualAmount({ status, premiumType }: Premium): boolean {
  return status === statusSprzedana || /roc|jedn|^r$/i.test(premiumType ?? '')
}

export function annualValue(lead: Premium): number {
  return (readMoney(lead.amount) ?? 0) * (hasAnnualAmount(lead) ? 1 : 12)
}
