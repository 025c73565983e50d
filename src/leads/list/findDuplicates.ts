import { isSampleLead } from '@/core/leads/leadVocabulary'
import { shortestPhone } from '@/core/contact/phoneNumbers'
import type { LoadedLead } from '@/core/records/lead'
import { numbersOf } from './leadSearch'

/** For each lead that shares its number, whatever the prefix: the newest other lead that has it. */
export function findDuplicates(leads: readonly LoadedLead[]): Map<string, LoadedLead> {
  const firstByNumber = new Map<string, LoadedLead>()
  const duplicates = new Map<string, LoadedLead>()
  const warn = (lead: LoadedLead, other: LoadedLead) => {
    if (!lead.duplicateMuted && !duplicates.has(lead.id)) duplicates.set(lead.id, other)
  }

  for (const lead of leads) {
    if (isSampleLead(lead)) continue
    for (const number of numbersOf(lead)) {
      const first = firstByNumber.get(number)
      if (first) {
        warn(lead, first)
        warn(first, lead)
      } else if (number.length === shortestPhone) {
        firstByNumber.set(number, lead)
      }
    }
  }
  return duplicates
}
