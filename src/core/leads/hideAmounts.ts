// What an assistant without the finance scope sees of a client. These copies are for showing, never for writing back.
import type { HistoryEntry, LoadedLead } from '../records/lead'
import type { Policy } from '../records/policy'

const premiumSentence = / Składka.*PLN\)?\./

/** The entry of a sale names the premium in a sentence of its own. Any other entry is given back as it is. */
export function withoutPremium(entry: HistoryEntry): HistoryEntry {
  if (entry.type !== 'sold' || !premiumSentence.test(entry.content)) return entry
  return { ...entry, content: entry.content.replace(premiumSentence, '') }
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
