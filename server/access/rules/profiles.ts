/*
 * Decides who may create, read and change people's profiles, and how much of a profile each reader
 * gets. The read rules choose the rows, and profileAsSeenBy then cuts every row but the reader's
 * own. A profile is created for a login that the same caller has made before, which loginMadeBy
 * checks, also for the support PIN. Changes pass the lists of fields first and mayChangeContacts
 * last.
 */
import { anyOf, arrayRemove, not, removeField, where, type Data } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, invitationsCollection, privateUsersCollection, usersCollection } from '@/core/database/paths'
import type { Invitation, PrivateUserData, UserProfile } from '@/core/records/user'
import { getImposedAgentAdding } from '@/core/people/structurePolicy'
import { accountStatePath, type AccountState } from '../../accounts/session'
import { stays, changed, underOwnUid } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inDirectedOffices, ownId } from '../conditions'
import { mayChangeContacts } from '../contacts'
import { onlyFields, recordsIn, withoutFields } from '../fields'
import { text } from '../fieldTypes'
import { profileFieldTypes } from '../records/profileFieldTypes'
import { rulesFor, type Attempt } from '../rulesFor'

/**
 * The creator sets these once. Afterwards the person cannot change them himself, as they are also
 * part of neverOwnChoice.
 */
const setByCreator = ['email', 'role', 'orgId', 'isStatic', 'addedBy', 'createdAt']
const neverOwnChoice = [
  ...setByCreator,
  'strukturaId',
  'isBlocked',
  'blockedAt',
  'status',
  'sesjeUniewaznioneAt',
  'smsActivationCode',
  'isLegacyVerified',
  'activatedAt',
  'supportPin',
  'marketBalance',
  'smsUnpaidSince',
  'smsNowhereSince',
]

const phoneSignals = ['remoteCallSignal', 'remoteSmsSignal'] as const
/**
 * Gives paths such as 'remoteCallSignal.leadId', by which profiles that point to a deleted client
 * are found.
 */
const signalKeys = phoneSignals.map((signal) => `${signal}.leadId`)

/**
 * Left out of every copy that profileAsSeenBy makes, also the super admin's. Only the person
 * himself gets them.
 */
const secrets = ['smsActivationCode', 'fcmToken', 'nativePushToken', ...phoneSignals, 'supportPin']
/**
 * Hidden from colleagues and directors, though not from the super admin.
 */
const personalMatters = [
  'marketBalance',
  'smsUnpaidSince',
  'smsNowhereSince',
  'externalContacts',
  'contactUids',
  'aliases',
  'aliasMap',
  'czatPrzeczytaneDo',
  'sesjeUniewaznioneAt',
  'financialPreferences',
]
const staffFields = ['id', 'name', 'email', 'phone', 'role', 'createdAt', 'isBlocked']
const callingCard = ['email', 'name', 'displayName', 'avatarUrl', 'role', 'orgId']

const ownProfile = (me: Actor) => ownId.is(me.uid)

export const profiles = rulesFor<UserProfile>(`D/${usersCollection}`, {
  lifecycle: {
    ...stays,
    inHand: 'namesNobody',
    client: changed(
      ({ id }) => anyOf(...signalKeys.map((key) => field(key).is(id))),
      (profile: UserProfile, { id }) => {
        // Just the signals about this client go. If the call signal names client 7 and the SMS
        // signal client 8, deleting client 7 leaves the second in place.
        const about = phoneSignals.filter((signal) => profile[signal]?.leadId === id)
        return Object.fromEntries(about.map((signal) => [signal, removeField()]))
      },
    ),
    account: [
      'itself',
      changed(
        ({ uid }) => field('contactUids').contains(uid),
        ({ externalContacts }: UserProfile, { uid }) => ({
          externalContacts: arrayRemove(...recordsIn(externalContacts).filter((contact) => contact.uid === uid)),
        }),
      ),
    ],
    inOfficeExport: { as: 'uzytkownicy', copy: (profile) => onlyFields(profile, staffFields) },
    files: ({ id }) => [
      `avatars/${id}_`,
      `chat_files/${id}/`,
      `chat_voice_messages/voice_*_${id}.webm`,
      `mail_assets_agents/${id}/`,
    ],
  },
  keys: [
    ...['email', 'orgId', 'role', 'strukturaId', 'contactUids'],
    ...['autoMeetingReminder', 'autoBirthday', 'autoPolicyRenewal'],
    ...signalKeys,
  ],
  indexes: [['orgId', 'email'], ['email'], ...signalKeys.map((key) => [key])],
  listIndexes: ['contactUids'],
  read: (me) =>
    anyOf(ownProfile(me), field('orgId').is(me.ownOrgId), inDirectedOffices(me), field('contactUids').contains(me.uid)),
  // Whoever accepts an invitation reads its sender's profile first.
  async readOnce(me, _asked, documents) {
    // Only while the invitation is pending; once it is answered, the sender's profile needs one of
    // the ordinary ways in.
    const pending = [where('recipientEmail', '==', me.email), where('status', '==', 'pending')]
    const invitations = await documents.list<Invitation>(dataPath(invitationsCollection), pending)
    return ownId.in(invitations.map(({ senderUid }) => senderUid))
  },
  trim: (me) => ({
    rows: not(ownProfile(me)),
    variant: [me.isSuperAdmin, me.orgId, me.directedOffices],
    hiddenKeys: ['contactUids', ...signalKeys],
    copy: (profile) => profileAsSeenBy(me, profile),
  }),

  // Her notifications name clients.
  refusesVisits: ['fcmToken', 'nativePushToken'],
  // Everybody needs a login of his own making with the same address, the super admin too. Beyond
  // that, a manager may add only a plain 'Doradca' who is not static, to an office he manages, and
  // not where the structure has imposed how agents are added.
  async create(me, profile, write) {
    if (!write.changesOnly('name', 'phone', ...setByCreator) || !write.isAuthor(profile.addedBy)) return false
    const login = await loginMadeBy(me, write)
    if (login?.email !== toLowerTrimmed(profile.email)) return false
    if (me.isSuperAdmin) return true
    const isPlainAdviser = profile.role === 'Doradca' && !profile.isStatic
    return isPlainAdviser && me.manages(profile.orgId) && !getImposedAgentAdding(me.organization)
  },
  change(me, before, after, write) {
    // Only a change of role alone takes this way. Together with another field it falls through to
    // the rules below, where for somebody else's profile just externalContacts is open.
    if (me.isSuperAdmin && write.changesOnly('role')) return true
    // An adviser's clients wear his labels, whoever gives them.
    if (write.changesOnly('labels') && me.serves(write.id, 'clients')) return true
    // His own profile is open except for the listed fields; in another's he may touch one field,
    // the contacts. Either way mayChangeContacts has the last word.
    const mayTouchFields =
      write.id === me.uid ? !write.changesAny(...neverOwnChoice) : write.changesOnly('externalContacts')
    return mayTouchFields && mayChangeContacts(me, before, after, write)
  },
  remove: (me) => me.isSuperAdmin,
  // The address is normalised at creation, so that searches by a trimmed address in lower case
  // find the profile. Later writes leave it alone.
  complete: (_me, profile, { stored }) => (stored ? profile : { ...profile, email: toLowerTrimmed(profile.email) }),

  outOfStanding: {
    read: ownProfile,
    // The owner's page writes his profile at his first sign-in.
    create: (me, profile, write) =>
      me.standing === 'no-profile' &&
      me.isSuperAdmin &&
      write.id === me.uid &&
      toLowerTrimmed(profile.email) === me.email,
  },
  fields: profileFieldTypes,
})

/**
 * There are four views, from wide to narrow: super admin, insider of the same or a directed
 * office, contact, and anybody else. The last get the calling card and the contacts.
 */
function profileAsSeenBy(me: Actor, profile: UserProfile): Data {
  if (me.isSuperAdmin) return withoutFields(profile, secrets)
  // A contact writes the list back when he changes or ends the relation.
  const contacts = onlyFields(profile, ['externalContacts'])
  const isContact = profile.contactUids?.includes(me.uid)
  // Without the test for null, a caller without an office would count as an insider of every
  // profile whose orgId is null.
  const isInsider = (me.ownOrgId !== null && profile.orgId === me.ownOrgId) || me.directs(profile.orgId)
  if (!isInsider) {
    if (!isContact) return { ...onlyFields(profile, callingCard), ...contacts }
    // He may have lent her a client, for whom his language and his kinds of policies hold.
    const rowPreferences = onlyFields(profile.rowPreferences ?? {}, ['soldCategories'])
    // Of the row preferences a contact gets the sold categories and nothing else; if there are
    // none, he gets an empty object.
    return { ...onlyFields(profile, [...callingCard, 'language']), ...contacts, rowPreferences }
  }
  // The contacts are spread last because personalMatters has just taken them out. For an insider
  // who is no contact nothing is added back.
  return { ...withoutFields(profile, [...secrets, ...personalMatters]), ...(isContact && contacts) }
}

/** The state of the login that the written document is for, if this caller made that login. */
async function loginMadeBy(me: Actor, write: Attempt): Promise<AccountState | null> {
  // A login that is missing, disabled or made by somebody else gives null, which both callers take
  // as a refusal.
  const login = await write.before<AccountState>(accountStatePath(write.id))
  return login?.createdBy === me.uid && !login.disabled ? login : null
}

export const privateUserData = rulesFor<PrivateUserData>(privateUsersCollection, {
  lifecycle: { ...underOwnUid, inHand: 'namesNobody', inBackup: false },
  supportGets: 'nothing',
  read: ownProfile,
  // The PIN is written once by whoever made the login; after that, its owner can read it.
  create: async (me, _data, write) => write.changesOnly('supportPin') && (await loginMadeBy(me, write)) !== null,
  fields: { supportPin: text },
})
