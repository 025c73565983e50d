// A relation stands in both people's profiles, so the one who accepts or ends it writes the other's too.
import { toLowerTrimmed } from '@/core/contact/emails'
import { invitationsCollection } from '@/core/database/paths'
import type { ExternalContact, Invitation, UserProfile } from '@/core/records/user'
import { sameValue } from '@/core/database/storedValues'
import { matchesPattern } from '../database/matchesPattern'
import type { Actor } from './actor'
import { recordsIn } from './fields'
import type { Attempt } from './rulesFor'

export function levelAskedFor(invitation: Invitation): string | undefined {
  return invitation.type === 'level_change_request' ? invitation.requestedLevel : invitation.accessLevel
}

/** An entry appears or changes only with the invitation that the same batch accepts. Removing needs nothing. */
export function mayChangeContacts(me: Actor, before: UserProfile, after: UserProfile, write: Attempt): boolean {
  // Only the writer's own profile is let through here; another's goes on to the checks below even
  // when its contacts stay as they were.
  if (write.id === me.uid && !write.changesAny('externalContacts')) return true
  const old = recordsIn(before.externalContacts)
  const now = recordsIn(after.externalContacts)
  // False when recordsIn gives back something other than what was sent, so nothing that it drops
  // can slip past the comparisons below.
  const isListOfEntries = sameValue(now, after.externalContacts)
  // Entries are compared by their whole content: one whose access level was altered counts as
  // added and needs an accepted invitation.
  const known = new Set(old.map(contentOf))
  const added = now.filter((entry) => !known.has(contentOf(entry)))
  const accepted = invitationsAccepted(me, write)
  // Two entries with one uid make one repetition. Those already stored may stay, but their number
  // may not grow.
  if (!isListOfEntries || repeatedPeople(now) > repeatedPeople(old)) return false

  if (write.id === me.uid) {
    return added.every((entry) => accepted.some((sent) => isEntryFor(entry, sent.senderUid, sent.senderEmail, sent)))
  }

  // In another's profile the writer may touch only the entries about himself.
  const ofOthers = (entries: ExternalContact[]) => entries.filter(({ uid }) => uid !== me.uid)
  const fromHim = accepted.filter(({ senderUid }) => senderUid === write.id)
  // An old entry about the writer is enough without an invitation, so he can also end the relation
  // from his side.
  const isRelated = fromHim.length > 0 || old.some(({ uid }) => uid === me.uid)
  return (
    isRelated &&
    sameValue(ofOthers(old), ofOthers(now)) &&
    added.every((entry) => fromHim.some((sent) => isEntryFor(entry, me.uid, me.email, sent)))
  )
}

/**
 * Sorting the fields makes two entries equal whatever order their fields come in.
 */
const contentOf = (entry: ExternalContact) => JSON.stringify(Object.entries(entry).toSorted())

function repeatedPeople(entries: readonly ExternalContact[]): number {
  return entries.length - new Set(entries.map(({ uid }) => uid)).size
}

function isEntryFor(entry: ExternalContact, uid: string, email: string, invitation: Invitation): boolean {
  return entry.uid === uid && toLowerTrimmed(entry.email) === email && entry.accessLevel === levelAskedFor(invitation)
}

/**
 * Counts an invitation to the writer's address that this very batch turns from pending to
 * accepted. Its level and sender are read as they stood before the batch, so accepting it cannot
 * alter them on the way.
 */
function invitationsAccepted(me: Actor, write: Attempt): Invitation[] {
  return write.batch
    .filter(({ path }) => matchesPattern(`D/${invitationsCollection}`, path.slice(0, -1)))
    .filter(({ before, after }) => before?.status === 'pending' && after?.status === 'accepted')
    .map(({ before }) => before as unknown as Invitation)
    .filter(({ recipientEmail }) => recipientEmail === me.email)
}
