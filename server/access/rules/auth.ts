import { ServerTime } from '@/core/database/documents'
import { loginHistoryCollection, supportAccessCollection, supportAccessLogCollection } from '@/core/database/paths'
import type { SupportAccessWindow } from '@/core/records/user'
import { accountStateCollection } from '../../accounts/session'
import { stays, ofOffice } from '../../lifecycle/lifecycle'
import { field, inManagedOffice } from '../conditions'
import { optional, texts, time } from '../fieldTypes'
import { ownDocument, rulesFor, serverOnly } from '../rulesFor'

export const supportAccess = rulesFor<SupportAccessWindow>(supportAccessCollection, {
  ...ownDocument,
  complete: (_me, consent, write) => ({ ...consent, grantedAt: new ServerTime(write.now) }),
  // A visitor must not prolong his own visit.
  supportGets: 'reading',
  fields: { ...texts('uid', 'email', 'orgId'), expiresAt: time, ...optional({ grantedAt: time }) },
})

export const supportAccessLog = rulesFor(supportAccessLogCollection, {
  // Who of us was in whose account must remain provable.
  lifecycle: { ...stays, inHand: 'namesNobody' },
  keys: ['targetUid', 'startedAt', 'supporterEmail', 'event'],
  indexes: [['targetUid', 'startedAt']],
  read: (me) => field('targetUid').is(me.uid),
})

export const loginHistory = rulesFor(loginHistoryCollection, {
  lifecycle: { ...ofOffice, inHand: 'namesNobody', inOfficeExport: { as: 'logowania' } },
  keys: ['orgId', 'email', 'uid', 'type', 'timestamp'],
  indexes: [['orgId', 'email', 'timestamp'], ['timestamp']],
  read: inManagedOffice,
})

export const accountStates = serverOnly(accountStateCollection, {
  // It keeps the login of a deleted account shut.
  lifecycle: { ...stays, inHand: 'namesNobody', inBackup: false },
})
