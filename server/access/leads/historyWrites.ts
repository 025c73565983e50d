// A lead's history says who did what and when. Whoever may change it edits and deletes entries, but signs nobody else.
import { toLowerTrimmed } from '@/core/contact/emails'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { sampleClients } from '@/core/leads/sampleClients/sampleClientsForLanguage'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { sameValue } from '@/core/database/storedValues'
import type { Actor } from '../actor'
import { recordsIn } from '../fields'
import type { Attempt } from '../rulesFor'

export function entriesOf(lead: LeadFields | null): HistoryEntry[] {
  return recordsIn(toHistoryArray(lead?.history))
}

export function onlyGrows(before: LeadFields, after: LeadFields): boolean {
  const entries = toHistoryArray(after.history)
  return toHistoryArray(before.history).every((entry, n) => sameValue(entry, entries[n]))
}

const sampleTexts = new Set(sampleClients().flatMap(({ history }) => history.map(({ content }) => content)))

/**
 * A new entry names its writer, or bears a label such as "System". A stored one keeps its author and its date. No id
 * comes twice, or a new entry could pass for a stored one.
 */
export function signsHonestly(before: LeadFields | null, after: LeadFields, write: Attempt): boolean {
  const stored = entriesOf(before)
  const entries = entriesOf(after)
  const ids = new Set(stored.map(({ id }) => id))
  const signatures = new Set(stored.map(signatureOf))
  const deletions = new Set(stored.map(deletionOf))
  const isOfSample = ({ user, content }: HistoryEntry) =>
    !before &&
    after.isDemo === true &&
    toLowerTrimmed(user) === toLowerTrimmed(after.agentEmail) &&
    // A sample that is typed over becomes a client, with its past.
    sampleTexts.has(content)
  const maySign = (entry: HistoryEntry) =>
    !toLowerTrimmed(entry.user).includes('@') || write.isAuthor(entry.user) || isOfSample(entry)

  return (
    repeatedIds(entries) <= repeatedIds(stored) &&
    entries.every(
      (entry) =>
        (signatures.has(signatureOf(entry)) || (!ids.has(entry.id) && maySign(entry))) &&
        (!entry.deletedBy || deletions.has(deletionOf(entry)) || write.isAuthor(entry.deletedBy)),
    )
  )
}

const signatureOf = ({ id, user, date }: HistoryEntry) => JSON.stringify([id, user, date])
const deletionOf = ({ id, deletedBy }: HistoryEntry) => JSON.stringify([id, deletedBy])
const textOf = ({ id, content }: HistoryEntry) => JSON.stringify([id, content])

function repeatedIds(entries: readonly HistoryEntry[]): number {
  return entries.length - new Set(entries.map(({ id }) => id)).size
}

/** Whoever changes offices may keep his clients, and what he does with them then is no work of the former office. */
export function withOfficesOfCalls<T extends LeadFields>({ orgId }: Actor, before: LeadFields | null, after: T): T {
  if (before && sameValue(before.history, after.history)) return after
  const ids = new Set(entriesOf(before).map(({ id }) => id))
  const isNewCall = ({ id, type }: HistoryEntry) => type === 'call' && !ids.has(id)
  if (!entriesOf(after).some(isNewCall)) return after
  return { ...after, history: entriesOf(after).map((entry) => (isNewCall(entry) ? { ...entry, orgId } : entry)) }
}

/** An entry whose text has changed says since when. */
export function withDatesOfEdits<T extends LeadFields>(before: LeadFields, after: T, now: number): T {
  if (sameValue(before.history, after.history)) return after
  const stored = entriesOf(before)
  const ids = new Set(stored.map(({ id }) => id))
  const texts = new Set(stored.map(textOf))
  const isEdited = (entry: HistoryEntry) => ids.has(entry.id) && !texts.has(textOf(entry))
  if (!entriesOf(after).some(isEdited)) return after
  const dateEdited = nowIso(now)
  return { ...after, history: entriesOf(after).map((entry) => (isEdited(entry) ? { ...entry, dateEdited } : entry)) }
}
