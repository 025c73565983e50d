import { msPerDay } from '../time/days'
import { newestEntryTime, toHistoryArray, whatOf } from './leadHistory'
import { odczytajCzasMs } from '../time/readTimes'
import { readMoney } from '../readAmounts'
import type { HistoryEntry, Lead, LeadFields } from '../records/lead'
import { statusSprzedana } from './leadVocabulary'

type SaleTimes = Pick<Lead, 'history' | 'soldAt' | 'createdAt' | 'dateAdded'>

/** When a lead was sold. It does not ask whether it was: callers test the status first. */
export function czasSprzedazy(lead: SaleTimes | null | undefined): number | null {
  if (!lead) return null
  return (
    newestEntryTime(toHistoryArray(lead.history).filter(isSaleEntry)) ??
    odczytajCzasMs(lead.soldAt) ??
    odczytajCzasMs(lead.createdAt || lead.dateAdded)
  )
}

/** An invalid date when the lead has no readable time at all. */
export function dataSprzedazy(lead: SaleTimes | null | undefined): Date {
  return new Date(czasSprzedazy(lead) ?? NaN)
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
