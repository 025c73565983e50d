import { isSampleLead } from '@/core/leads/leadVocabulary'
import type { LoadedLead } from '@/core/records/lead'
import { digitsOf } from './leadSearch'

const numberLength = 9

/** For each lead that shares its number, whatever the prefix: the newest other lead that has it. */
export function findDuplicates(leads: readonly LoadedLead[]): Map<string, LoadedLead> {
  const firstByNumber = new Map<string, LoadedLead>()
  const duplicates = new Map<string, LoadedLead>()
  const warn = (lead: LoadedLead, other: LoadedLead) => {
    if (!lead.duplicateMuted && !duplicates.has(lead.id)) duplicates.set(lead.id, other)
  }

  for (const lead of leads) {
    const number = digitsOf(lead).slice(-numberLength)
    if (number.length < numberLength || isSampleLead(lead)) continue
    const first = firstByNumber.get(number)
    if (first) {
      warn(lead, first)
      warn(first, lead)
    } else {
      firstByNumber.set(number, lead)
    }
  }
  return duplicates
}
