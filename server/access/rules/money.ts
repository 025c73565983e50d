// Who has how much. Only functions and jobs touch it, and every change has its line in the ledger.
import { personal, stays } from '../../lifecycle/lifecycle'
import { moneyOrdersCollection } from '../../money/wasCarriedOut'
import { field, ownId } from '../conditions'
import { serverOnly } from '../rulesFor'

/** Under a person's uid, in whole grosze. */
export const wallets = serverOnly('wallets', {
  lifecycle: { ...personal(({ uid }) => ownId.is(uid)), inHand: 'namesNobody' },
})

/** Kept for the books also when somebody leaves. */
export const ledger = serverOnly('ledger', {
  lifecycle: { ...stays, inHand: 'namesNobody' },
  keys: ['owner', 'at', 'kind', 'pool', 'purse', 'recipient.uid'],
  indexes: [['owner', 'at'], ['owner', 'kind'], ['pool', 'at'], ['recipient.uid']],
})

/** What offices and structures have to hand out, in whole grosze. */
export const pools = serverOnly('pools', { lifecycle: { ...stays, inHand: 'namesNobody' } })

/** Orders that were carried out, so that none is twice. */
export const moneyOrders = serverOnly(moneyOrdersCollection, {
  lifecycle: { ...personal(({ uid }) => field('uid').is(uid)), inHand: 'namesNobody' },
  keys: ['uid'],
  indexes: [['uid']],
})

/** An automatic SMS leaves a mark under client and occasion, so that it goes once. */
export const smsMarks = serverOnly('sms_marks', {
  lifecycle: {
    ...personal(({ uid }) => field('agentUid').is(uid)),
    inHand: 'namesNobody',
    client: { rows: ({ id }) => field('leadId').is(id) },
    handOver: 'stay',
  },
  keys: ['leadId', 'agentUid'],
  indexes: [['leadId'], ['agentUid']],
})

/** Hashes of the keys with which other programs hand in an office's leads. */
export const apiKeys = serverOnly('api_keys', {
  lifecycle: {
    ...stays,
    inHand: 'namesNobody',
    inBackup: false,
    office: { rows: ({ orgId }) => field('orgId').is(orgId) },
  },
  keys: ['hash', 'orgId'],
  indexes: [['hash'], ['orgId']],
})

/** How many incoming leads an office has given out, so that the next one knows whose turn it is. */
export const leadTurns = serverOnly('lead_turns', {
  lifecycle: { ...stays, inHand: 'namesNobody', office: { rows: ({ orgId }) => ownId.is(orgId) } },
})
