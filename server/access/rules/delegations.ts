import { anyOf } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  delegationDocId,
  delegationMirrorDocId,
  delegationMirrorsCollection,
  delegationsCollection,
  userPath,
} from '@/core/database/paths'
import type { Delegation, DelegationMirror, DelegationScope, SubstituteConsent } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { followsItsSource, personal } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field } from '../conditions'
import { areIds } from '../fields'
import { flag, flags, listOf, oneOf, optional, record, text, texts } from '../fieldTypes'
import { rulesFor, setWhole, type Attempt } from '../rulesFor'

const grantFields = {
  ...texts('bossUid', 'bossEmail', 'assistantUid', 'assistantEmail', 'orgId'),
  scope: record<DelegationScope>(optional(flags('calendar', 'notes', 'clients', 'finance'))),
  status: oneOf('active', 'revoked'),
  ...optional({ revokedAt: text }),
}

export const delegations = rulesFor<Delegation>(delegationsCollection, {
  lifecycle: {
    ...personal(({ uid }) => anyOf(field('bossUid').is(uid), field('assistantUid').is(uid))),
    accountByOthers: 'account',
    inHand: 'stays',
    copies: ({ bossEmail, assistantUid }) => [
      [delegationMirrorsCollection, delegationMirrorDocId(String(bossEmail ?? ''), String(assistantUid))],
    ],
  },
  keys: ['orgId', 'bossUid', 'assistantUid', 'bossEmail', 'status', 'temporary', 'expiresAt'],
  indexes: [
    ['assistantUid', 'status'],
    ['bossUid', 'status'],
  ],
  read: (me) => anyOf(field('bossUid').is(me.uid), field('assistantUid').is(me.uid)),
  count: (me) => field('orgId').is(me.office),
  supportGets: 'reading',
  authorFields: ['createdBy', 'intakeChangedBy'],
  create: mayDelegate,
  change: (me, before, after, write) => before.bossUid === me.uid && mayDelegate(me, after, write),
  remove: (me, delegation) => delegation.bossUid === me.uid,
  fields: {
    ...grantFields,
    ...texts('bossName', 'assistantName', 'createdAt', 'createdBy'),
    ...optional({
      ...texts('intakeChangedAt', 'intakeChangedBy', 'startsAt', 'expiresAt', 'replacingEmail'),
      intake: oneOf('all', 'selected'),
      temporary: flag,
      consents: listOf(
        record<SubstituteConsent>({
          ...texts('expiresAt', 'replacingEmail'),
          scope: record<DelegationScope>(flags('calendar', 'notes', 'clients', 'finance')),
          intake: oneOf('all', 'selected'),
          ...optional(texts('startsAt')),
        }),
      ),
    }),
  },
})

/** Both addresses are checked, because calendars, calls and mails find their people by e-mail. */
async function mayDelegate(me: Actor, delegation: Delegation, write: Attempt): Promise<boolean> {
  const { bossUid, bossEmail, assistantUid, assistantEmail, status } = delegation
  if (bossUid !== me.uid || !areIds(assistantUid) || write.id !== delegationDocId(bossUid, assistantUid)) return false
  if (bossEmail !== me.email) return false
  if (status === 'revoked') return true
  if (assistantUid === me.uid || !hasSoundTerms(delegation)) return false
  const assistant = await write.before<UserProfile>(userPath(assistantUid))
  return me.belongsTo(assistant?.orgId) && toLowerTrimmed(assistant?.email) === assistantEmail
}

function hasSoundTerms({ intake, temporary, expiresAt }: Delegation): boolean {
  const hasLastDay = typeof expiresAt === 'string' && /^\d{4}-\d\d-\d\d$/.test(expiresAt)
  return ['all', 'selected'].includes(intake ?? 'all') && (!temporary || hasLastDay)
}

const isOwnMirror = (me: Actor, write: Attempt) => write.id.startsWith(delegationMirrorDocId(me.email, ''))

/** A revocation may write a mirror that names nobody, so the id says whose it is. */
export const delegationMirrors = rulesFor<DelegationMirror>(delegationMirrorsCollection, {
  lifecycle: followsItsSource,
  ...setWhole<DelegationMirror>((me, _mirror, write) => isOwnMirror(me, write)),
  keys: ['bossUid', 'assistantUid'],
  read: (me) => field('bossUid').is(me.uid),
  supportGets: 'reading',
  remove: (me, _mirror, write) => isOwnMirror(me, write),
  complete: (me, mirror) => ({ ...mirror, bossUid: me.uid }),
  fields: optional({ ...grantFields, updatedAt: text }),
})
