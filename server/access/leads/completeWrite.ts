// What becomes of a page's write to a client once it is allowed. What doesn't depend on the writer stands in
// `jobs/completeLead`, which goes on from here. Some steps build on others, so all stand here, in their order.
import { voiceLeadSource } from '@/core/ai/voiceCommands'
import type { Lead } from '@/core/records/lead'
import { minutaMs } from '@/core/time/days'
import type { Actor } from '../actor'
import type { Attempt } from '../rulesFor'
import { withAppointmentsAfterCall } from './afterCall'
import { withDatesOfEdits, withOfficesOfCalls } from './historyWrites'
import { withKeptNotes, withKeptSale } from './keptSale'
import { rolesOn } from './leadRoles'
import { sharedWhenEntered } from './leadWrites'
import { withAnswersOfOthers } from './needsDraft'
import { refuseOverNewerWork, withStandingAgent } from './newerWork'
import { withStandingContact } from './standingContact'
import { withStandingStatus } from './standingStatus'
import { withBothStickyNotes } from './stickyNotes'
import { withWorkOfOthers } from './workOfOthers'

/**
 * The server notes until when a voice command can be undone, since the owner can edit `source` and `createdAt`, and who
 * gave it: an assistant takes back whom she has entered for her adviser.
 */
export type UndoableLead = Lead & { undoableUntil?: number; undoableBy?: string }

type Step = (
  me: Actor,
  lead: UndoableLead,
  write: Attempt & { stored: UndoableLead | null },
) => UndoableLead | Promise<UndoableLead>

const notOverNewerWork: Step = (_me, lead, write) => {
  refuseOverNewerWork(write.stored, lead, write)
  return lead
}

const withWhoEntered: Step = (me, lead, { stored }) => {
  if (stored || rolesOn(me, lead).includes('owner')) return lead
  return { ...sharedWhenEntered(me, lead), createdBy: me.email, createdFor: lead.agentUid }
}

const undoMinutes = 10

const withTimeToUndo: Step = (me, lead, { stored, now }) => {
  if (stored || lead.source !== voiceLeadSource) return lead
  return { ...lead, undoableUntil: now + undoMinutes * minutaMs, undoableBy: me.uid }
}

const steps: Step[] = [
  (_me, lead, { stored, madeAt }) => withStandingStatus(stored, lead, madeAt),
  (_me, lead, { stored }) => withStandingAgent(stored, lead),
  (_me, lead) => withAppointmentsAfterCall(lead),
  // The status that stands tells whether he leaves the exchange. Whoever gives away a client who has another agent by now
  // is refused for that first, since he is told so.
  notOverNewerWork,
  (_me, lead, { stored, now }) => withStandingContact(stored, lead, now),
  (_me, lead, { stored }) => withBothStickyNotes(stored, lead),
  (_me, lead, { stored, now }) => withAnswersOfOthers(stored, lead, now),
  (me, lead, write) => withKeptNotes(me, write.stored, lead, write),
  (me, lead, { stored }) => withOfficesOfCalls(me, stored, lead),
  // A buyer stays one, and his amount follows his policy, by the status and the amount that stand.
  (_me, lead, { stored }) => (stored ? withKeptSale(stored, lead) : lead),
  (_me, lead, { stored, now }) => (stored ? withDatesOfEdits(stored, lead, now) : lead),
  // Tells how a call has left the appointments, and knows older policies by the notes of their sale.
  (_me, lead, write) => withWorkOfOthers(write.stored, lead, write),
  withWhoEntered,
  withTimeToUndo,
]

export const completeWrite: Step = async (me, given, write) => {
  let lead = given
  for (const step of steps) lead = await step(me, lead, write)
  return lead
}
