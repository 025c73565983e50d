// What an assistant without the finance scope sees of a client. These copies are for showing, never for writing back.
import { withEachPolicy } from '@/core/policies/policies'
import type { HistoryEntry, HistoryType, LoadedLead } from '@/core/records/lead'

/**
 * The sale window gives the premium a sentence of its own, the portfolio puts it at the end, and `changesEntry` and the
 * server, for what others do with an adviser's client, have a line for it.
 */
const premiums: Partial<Record<HistoryType, RegExp[]>> = {
  sold: [/ Składka.*PLN\)?\./, /(?<=^Polisa sprzedana: .*) - [^-]*$/],
  system: [/(?<=^(?:Zaktualizowano dane klienta\.|(?:Dodano|Usunięto|Zmieniono) polisę: )[^]*)\nSkładka: .*/g],
}

/** Any entry but one that the system wrote of a premium is given back as it is. */
export function withoutPremium(entry: HistoryEntry): HistoryEntry {
  const forms = premiums[entry.type]
  const content = forms?.reduce((text, form) => text.replace(form, ''), entry.content)
  return content === undefined || content === entry.content ? entry : { ...entry, content }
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
