// What an assistant without the finance scope sees of a client. These copies are for showing, never for writing back.
import type { HistoryEntry, LoadedLead } from '../records/lead'
import type { Policy } from '../records/policy'

/** The sale window gives the premium a sentence of its own, the portfolio puts it at the end. */
const premiums = [/ Składka.*PLN\)?\./, /(?<=^Polisa sprzedana: .*) - [^-]*$/]

/** Any entry but one of a sale that names its premium is given back as it is. */
export function withoutPremium(entry: HistoryEntry): HistoryEntry {
  const premium = entry.type === 'sold' && premiums.find((form) => form.test(entry.content))
  return premium ? { ...entry, content: entry.content.replace(premium, '') } : entry
}

export function withoutAmounts(lead: LoadedLead): LoadedLead {
  const { activePolicy, policies, history, lastHistoryEntry } = lead
  const unpriced = (policy: Policy): Policy => ({ ...policy, premium: '' })
  return {
    ...lead,
    amount: '',
    activePolicy: activePolicy && unpriced(activePolicy),
    policies: policies?.map(unpriced),
    history: history.map(withoutPremium),
    lastHistoryEntry: lastHistoryEntry && withoutPremium(lastHistoryEntry),
  }
}
