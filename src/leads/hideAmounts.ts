// What an assistant without the finance scope sees of a client. These copies are for showing, never for writing back.
import { withEachPolicy } from '@/core/policies/policies'
import type { HistoryEntry, HistoryType, LoadedLead } from '@/core/records/lead'

/**
 * The sale window gives the premium a sentence of its own, the portfolio puts it at the end, and `changesEntry` has a
 * line for it.
 */
const premiums: Partial<Record<HistoryType, RegExp[]>> = {
  sold: [/ Składka.*PLN\)?\./, /(?<=^Polisa sprzedana: .*) - [^-]*$/],
  system: [/(?<=^Zaktualizowano dane klienta\.[^]*)\nSkładka: .*/],
}

/** Any entry but one that the system wrote of a premium is given back as it is. */
export function withoutPremium(entry: HistoryEntry): HistoryEntry {
  const premium = premiums[entry.type]?.find((form) => form.test(entry.content))
  return premium ? { ...entry, content: entry.content.replace(premium, '') } : entry
}

export function withoutAmounts(lead: LoadedLead): LoadedLead {
  const { history, lastHistoryEntry } = lead
  return {
    ...withEachPolicy(lead, (policy) => ({ ...policy, premium: '' })),
    amount: '',
    history: history.map(withoutPremium),
    lastHistoryEntry: lastHistoryEntry && withoutPremium(lastHistoryEntry),
  }
}
