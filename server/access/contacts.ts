// A relation stands in both people's profiles, so the one who accepts or ends it writes the other's too.
import { toLowerTrimmed } from '@/core/emails'
import { invitationsCollection } from '@/core/paths'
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
  const old = recordsIn(before.externalContacts)
  const now = recordsIn(after.externalContacts)
  const isListOfEntries = sameValue(now, after.externalContacts)
  const added = now.filter((entry) => !old.some((known) => sameValue(known, entry)))
  const accepted = invitationsAccepted(me, write)

  if (write.id === me.uid) {
    return (
      (isListOfEntries || !write.changesAny('externalContacts')) &&
      added.every((entry) => accepted.some((sent) => isEntryFor(entry, sent.senderUid, sent.senderEmail, sent)))
    )
  }

  const ofOthers = (entries: ExternalContact[]) => entries.filter(({ uid }) => uid !== me.uid)
  const fromHim = accepted.filter(({ senderUid }) => senderUid === write.id)
  const isRelated = fromHim.length > 0 || old.some(({ uid }) => uid === me.uid)
  return (
    isRelated &&
    isListOfEntries &&
    sameValue(ofOthers(old), ofOthers(now)) &&
    added.every((entry) => fromHim.some((sent) => isEntryFor(entry, me.uid, me.email, sent)))
  )
}

function isEntryFor(entry: ExternalContact, uid: string, email: string, invitation: Invitation): boolean {
  return entry.uid === uid && toLowerTrimmed(entry.email) === email && entry.accessLevel === levelAskedFor(invitation)
}

function invitationsAccepted(me: Actor, write: Attempt): Invitation[] {
  return write.batch
    .filter(({ path }) => matchesPattern(`D/${invitationsCollection}`, path.slice(0, -1)))
    .filter(({ before, after }) => before?.status === 'pending' && after?.status === 'accepted')
    .map(({ before }) => before as unknown as Invitation)
    .filter(({ recipientEmail }) => recipientEmail === me.email)
}
