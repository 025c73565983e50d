import { allOf, anyOf, where } from '@/core/database/documents'
import { invitationsCollection } from '@/core/database/paths'
import type { Invitation } from '@/core/records/user'
import { personal } from '../../lifecycle/lifecycle'
import { field } from '../conditions'
import { levelAskedFor } from '../contacts'
import { all, oneOf, optional, text, texts } from '../fieldTypes'
import { rulesFor } from '../rulesFor'
import { staysFew } from '../staysFew'

const mostUnanswered = 20

export const invitations = rulesFor<Invitation>(`D/${invitationsCollection}`, {
  lifecycle: {
    ...personal(({ uid, email }) => anyOf(field('senderUid').is(uid), field('recipientEmail').is(email))),
    accountByOthers: 'account',
    inHand: 'stays',
  },
  keys: ['recipientEmail', 'senderUid', 'status', 'type'],
  indexes: [['recipientEmail', 'status'], ['senderUid']],
  read: (me) => anyOf(field('recipientEmail').is(me.email), field('senderUid').is(me.uid)),
  refusesVisits: true,
  create: (me, invitation, write) =>
    invitation.senderUid === me.uid &&
    invitation.senderEmail === me.email &&
    invitation.status === 'pending' &&
    ['chat', 'support', 'full'].includes(levelAskedFor(invitation) ?? '') &&
    staysFew(
      write,
      allOf(
        where('recipientEmail', '==', invitation.recipientEmail),
        where('status', '==', 'pending'),
        where('senderUid', '==', me.uid),
      ),
      mostUnanswered,
    ),
  change: (me, before, after, write) =>
    before.recipientEmail === me.email &&
    before.status === 'pending' &&
    ['accepted', 'rejected'].includes(after.status) &&
    write.changesOnly('status'),
  fields: {
    ...texts('senderUid', 'senderEmail', 'senderName', 'recipientUid', 'recipientEmail', 'createdAt'),
    type: oneOf('new_contact', 'level_change_request'),
    status: oneOf('pending', 'accepted', 'rejected'),
    ...optional({ recipientName: text, ...all(oneOf('chat', 'support', 'full'), 'accessLevel', 'requestedLevel') }),
  },
})
