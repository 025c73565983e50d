/*
 * Governs who sees and changes offices, structures, requests from agents and the record of
 * directors' visits. A change to an office must fit wholly into one of three ways: settings by
 * whoever runs it, one rate by a director, or a request to close it by its owner. The lists of
 * fields below keep these ways apart, and complete then adds what the caller may not write
 * himself.
 */
import { anyOf, ServerTime, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  agentRequestsCollection,
  dataPath,
  directorViewsCollection,
  leadPath,
  organizationsCollection,
  structuresCollection,
  usersCollection,
} from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { Organization, WgladDyrektora } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { actsAsOwner } from '@/core/people/officeOwner'
import { isRealOfficeId } from '@/core/people/roles'
import { formerRates, isPolicyAspectImposed } from '@/core/people/structurePolicy'
import { stays, blankedWithClient, deleted, ofOffice, underOfficeId } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inManagedOffice, ownId } from '../conditions'
import { areIds, withoutFields } from '../fields'
import { optional, texts, time } from '../fieldTypes'
import { officeFieldTypes } from '../records/officeFieldTypes'
import { rulesFor, serverOnly, type Attempt } from '../rulesFor'

/**
 * Refused among the settings and the only fields that mayAskToClose lets through, so closing an
 * office cannot hide in an ordinary save.
 */
const closingFields = ['status', 'deletionRequestedAt', 'deletedBy']
const fixedAtCreation = ['id', 'createdAt', 'ownerEmail']
/**
 * Neither create nor any of the ways through change lets a caller write these.
 */
const serverFields = [
  'politykaStruktury',
  'strukturaId',
  'strukturaNazwa',
  'apiKey',
  'apiKeyKoniec',
  'polecajacyWylaczone',
  'polecajacyTylkoMenadzer',
  'dawneStawkiProwizji',
  'stawkaProwizjiOd',
]

export const organizations = rulesFor<Organization>(organizationsCollection, {
  lifecycle: {
    ...underOfficeId,
    inHand: 'namesNobody',
    inOfficeExport: 'itself',
    // A backup holds the office without its key, so restoring one does not bring an old key back.
    inBackup: (office) => withoutFields(office, ['apiKey']),
  },
  keys: ['strukturaId', 'ownerEmail', 'status'],
  read: (me) => anyOf(ownId.is(me.ownOrgId), ownId.in(me.directedOffices)),
  trim: (me) => ({ rows: !me.isSuperAdmin, copy: (office) => withoutFields(office, ['apiKey']) }),
  outOfStanding: { read: (me) => me.standing === 'needs-second-factor' && ownId.is(me.ownOrgId) },
  authorFields: ['deletedBy'],
  create: (me, _office, write) => me.isSuperAdmin && isRealOfficeId(write.id) && !write.changesAny(...serverFields),
  // A write that mixes two ways fits none: a setting sent together with `status` fails the first
  // for `status` and the last for the setting. The last way queries the founders, so it is tried
  // when the others have failed.
  change: async (me, before, after, write) =>
    changesSettings(me, before, write) ||
    (me.directs(write.id) && write.changesOnly('stawkaProwizjiBiura')) ||
    (await mayAskToClose(me, before, after, write)),
  // The former rates are worked out from the stored office, not from what the caller sent. They
  // are added after the check, since he may not write them himself.
  complete: (_me, office, { stored, changesAny, now }) =>
    changesAny('stawkaProwizjiBiura') ? { ...office, ...formerRates(stored, now) } : office,
  fields: officeFieldTypes,
})

/**
 * What a structure imposes on its offices cannot be changed from within the office; the other
 * settings in the same document stay open.
 */
function changesSettings(me: Actor, office: Organization, write: Attempt): boolean {
  const runsIt = me.manages(write.id) || (me.isSuperAdmin && me.belongsTo(write.id))
  return (
    runsIt &&
    !write.changesAny(...serverFields, ...fixedAtCreation, ...closingFields) &&
    !(write.changesAny('require2FA') && isPolicyAspectImposed(office, '2fa')) &&
    !(write.changesAny('ochronaDanychAgentow') && isPolicyAspectImposed(office, 'ochrona'))
  )
}

/** Or take it back. */
async function mayAskToClose(me: Actor, before: Organization, after: Organization, write: Attempt): Promise<boolean> {
  // Taking back works only from 'deletion_requested'; an office with another status cannot be made
  // active this way.
  const takesBack = before.status === 'deletion_requested' && after.status === 'active'
  const asks = (after.status === 'deletion_requested' || takesBack) && write.changesOnly(...closingFields)
  if (!asks || write.id !== me.ownOrgId || !me.profile || !before.ownerEmail) return false
  // Ownership is judged by the office as stored before the write. Its address is trimmed and put
  // in lower case to match the profiles, and without one nobody is taken for the owner.
  const isFounder = where('email', '==', toLowerTrimmed(before.ownerEmail))
  const founders = await write.list<UserProfile>(dataPath(usersCollection), [isFounder])
  return actsAsOwner({ ...me.profile, email: me.email }, before, founders)
}

export const structures = rulesFor(structuresCollection, {
  lifecycle: { ...stays, inHand: 'namesNobody' },
  read: (me) => ownId.is(me.profile?.strukturaId),
})

/** Read and decided through `strukturaZarzadzaj`. */
export const agentRequests = serverOnly(agentRequestsCollection, {
  lifecycle: { ...ofOffice, inHand: 'namesNobody', account: deleted(({ email }) => field('email').is(email)) },
  keys: ['strukturaId', 'orgId', 'email', 'stan', 'kiedy', 'kandydatId'],
  indexes: [['strukturaId', 'kiedy'], ['orgId'], ['email'], ['kandydatId']],
})

export const directorVisits = rulesFor<WgladDyrektora>(directorViewsCollection, {
  lifecycle: {
    ...ofOffice,
    inHand: 'namesNobody',
    handOver: 'stay',
    client: blankedWithClient({ leadId: '' }),
    inClientExport: false,
    inOfficeExport: { as: 'wglad_dyrektora' },
  },
  keys: ['orgId', 'leadId', 'dyrektorUid', 'kiedy'],
  indexes: [['orgId', 'kiedy']],
  read: inManagedOffice,
  // A director may name any client of an office that he directs, also one on whom he does not
  // work.
  mayName: (me, lead) => me.directs(lead.orgId),
  // A director records his own visit, signed with both his uid and his address. The client's
  // office is read from the stored lead, so a visit cannot be filed under another office that he
  // also directs.
  async create(me, { orgId, leadId, dyrektorUid, dyrektorEmail }, write) {
    if (!me.directs(orgId) || !write.isAuthor(dyrektorUid) || !write.isAuthor(dyrektorEmail)) return false
    return areIds(leadId) && (await write.before<Lead>(leadPath(leadId)))?.orgId === orgId
  },
  // The time of the server replaces whatever time the caller sent.
  complete: (_me, visit, write) => ({ ...visit, kiedy: new ServerTime(write.now) }),
  fields: { ...texts('orgId', 'leadId', 'dyrektorUid', 'dyrektorEmail'), ...optional({ kiedy: time }) },
})
