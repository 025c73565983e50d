/*
 * Governs referrers, the referrals they send, their agreement templates, and what clients keep in
 * their portal. Most of these records carry both an office and an adviser in agentUid, and that
 * pair decides who reads them and which go when a business ends. Reading happens in two steps: a
 * condition picks the rows, then trim cuts fields from those that the reader sees without being in
 * charge. The portal's collections are left to the server and share one lifecycle, which each
 * extends.
 */
import { allOf, anyOf, documentId, type Data, not, where } from '@/core/database/documents'
import {
  leadIndexCollection,
  panelAccessCollection,
  panelPoliciesCollection,
  panelRequestsCollection,
  referralsCollection,
  referrerAgreementsCollection,
  referrerFilesFolder,
  referrersCollection,
  referrerTemplatesCollection,
} from '@/core/database/paths'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { Polecenie, ProfilPolecajacego, WzorUmowyPolecajacego } from '@/core/records/referrer'
import {
  blankedWithClient,
  changed,
  deletedWithBusiness,
  goesAlong,
  ofClientInOffice,
  ofOffice,
  stays,
} from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { field, inDirectedOffices, inManagedOffice, isOfRealOffice, valuesAskedFor } from '../conditions'
import { onlyFields, withoutFields } from '../fields'
import { leadsReadWhole } from '../leadRights'
import { rulesFor, serverOnly } from '../rulesFor'

/**
 * Used twice for referrers: it lets these people read, and its negation in trim marks the rows
 * that everybody else gets cut down.
 */
const inCharge = (me: Actor) => anyOf(field('agentUid').is(me.uid), inManagedOffice(me))

const endsWithBusiness = deletedWithBusiness(({ uid }) => field('agentUid').is(uid))

/**
 * The order matters: the later office entry replaces the one spread from ofOffice, so records are
 * picked by their adviser when his business ends.
 */
const withBusiness = {
  ...ofOffice,
  office: endsWithBusiness,
}

const contactFields = ['telefon', 'email', 'nip', 'kod']

export const referrers = rulesFor<ProfilPolecajacego>(referrersCollection, {
  lifecycle: {
    ...withBusiness,
    inHand: 'stays',
    inOfficeExport: { as: 'polecajacy' },
    officeFolders: [referrerFilesFolder],
  },
  keys: ['orgId', 'agentUid', 'kod'],
  indexes: [['agentUid'], ['orgId'], ['kod']],
  // Directors of an office get in here beside those in charge, but trim leaves them without the
  // contact fields.
  read: (me) => anyOf(inCharge(me), inDirectedOffices(me)),
  // Whoever works on a client may know who recommended him.
  async readOnce(me, asked, documents) {
    const ids = valuesAskedFor(asked, documentId)
    // A query that asks for no particular ids gets nothing by this way, so nobody can list
    // referrers through his leads.
    if (ids.length === 0) return false
    const named = where('polecajacyId', 'in', ids)
    // Both conditions must hold for a lead: it names one of the referrers asked for, and the
    // reader may read it whole.
    const leads = await documents.list<LeadIndexRecord>([leadIndexCollection], [named, leadsReadWhole(me)])
    // Several leads may name one referrer: leads with a, a and b give the ids a and b. An id that
    // was asked for but stands in none of the leads found is left out.
    return where(documentId, 'in', [...new Set(leads.map((lead) => lead.polecajacyId ?? ''))])
  },
  // For a super admin the rows to trim are none. For others they are those outside their charge,
  // and how much is cut depends on the offices they direct.
  trim: (me) => ({
    rows: me.isSuperAdmin ? false : not(inCharge(me)),
    variant: me.directedOffices,
    hiddenKeys: ['kod'],
    // A director loses just the contact fields. Anybody else who got here, such as by readOnce,
    // sees a name and an office.
    copy: (referrer) =>
      me.directs(referrer.orgId)
        ? withoutFields(referrer, contactFields)
        : onlyFields(referrer, ['imie', 'nazwisko', 'orgId']),
  }),
})

const salesFields = [
  ...['etapDlaPolecajacego', 'sprzedanoKiedy', 'skladka', 'sprzedaze'],
  ...['naliczenie', 'kolejneNaliczenia'],
]

/**
 * The dotted keys empty three parts of klient and leave the rest of it in place. Both client rules
 * of referrals use them, because a referral may point at a lead by leadId or by znanyLeadId.
 */
const withoutName = { 'klient.imie': '', 'klient.nazwisko': '', 'klient.inicjal': '' }

export const referrals = rulesFor<Polecenie>(referralsCollection, {
  lifecycle: {
    ...withBusiness,
    handOver: 'stay',
    inHand: 'stays',
    client: [
      blankedWithClient({ ...withoutName, leadId: '' }),
      changed(
        ({ id }) => field('znanyLeadId').is(id),
        () => ({ ...withoutName, znanyLeadId: '' }),
      ),
    ],
    inClientExport: { as: 'referrals', copy: (record) => onlyFields(record, ['klient', 'utworzono', 'polecajacyId']) },
    inOfficeExport: { as: 'polecenia' },
  },
  keys: ['orgId', 'agentUid', 'polecajacyId', 'leadId', 'znanyLeadId'],
  indexes: [['agentUid'], ['orgId'], ['polecajacyId'], ['leadId'], ['znanyLeadId']],
  // The adviser's part of inCharge asks for no office, so referrals stay readable to her after she
  // has moved. That is why trim has to look at the office as well.
  read: (me) => anyOf(inCharge(me), inDirectedOffices(me)),
  // Whoever has left the office keeps whom she was sent, and reads nothing of what her successor sells them.
  trim: (me) => ({
    rows: allOf(
      !me.isSuperAdmin && field('agentUid').is(me.uid),
      isOfRealOffice,
      not(anyOf(field('orgId').is(me.office), inDirectedOffices(me))),
    ),
    // The sales fields are dropped only where prowadzi is filled; without it the referral is given
    // whole.
    copy: (referral) => (referral.prowadzi ? withoutFields(referral, salesFields) : referral),
  }),
})

export const referrerTemplates = rulesFor<WzorUmowyPolecajacego>(referrerTemplatesCollection, {
  lifecycle: {
    ...withBusiness,
    inHand: 'namesNobody',
    // A founder's own becomes her office's. Whoever joins one uses what is there.
    move: goesAlong(
      ({ uid }) => field('agentUid').is(uid),
      (_template, { isFounder }) => (isFounder ? { agentUid: '' } : null),
    ),
    inOfficeExport: { as: 'umowy_polecajacych' },
  },
  keys: ['orgId', 'agentUid', 'wersja'],
  indexes: [['orgId'], ['agentUid']],
  // Either one is enough: a template of one's own, or any that belongs to the office one is in.
  read: (me) => anyOf(field('agentUid').is(me.uid), field('orgId').is(me.office)),
})

/** The template that a referrer was added with, and the text that he accepted. */
export const referrerAgreements = serverOnly(referrerAgreementsCollection, {
  lifecycle: { ...withBusiness, inHand: 'namesNobody' },
  keys: ['orgId', 'agentUid'],
  indexes: [['orgId'], ['agentUid']],
})

/** Who is signed in to his zone, under the hash of his cookie. */
export const zoneSessions = serverOnly('zone_sessions', {
  lifecycle: { ...stays, inHand: 'namesNobody', inBackup: false },
  keys: ['validUntil'],
  indexes: [['validUntil']],
})

/** A referral writes here, so that two of the same person at once are not both new. */
export const referralTurns = serverOnly('referral_turns', { lifecycle: { ...stays, inHand: 'namesNobody' } })

const ofPanelClient = { ...ofClientInOffice, handOver: { agent: { uid: 'agentUid' } }, office: endsWithBusiness }
const panelKeys = ['leadId', 'orgId', 'agentUid']
/**
 * One index for each key: leadId, orgId and agentUid become three indexes of a single field.
 */
const panelIndexes = panelKeys.map((key) => [key])

/**
 * Taken out of a client's copy of his portal records: whose they are in the office, the token's
 * hash and the forAssistant mark.
 */
const withoutOwners = (record: Data) => withoutFields(record, ['orgId', 'agentUid', 'tokenHash', 'forAssistant'])

/** A client's access to his portal, under his lead's id. */
export const panelAccess = serverOnly(panelAccessCollection, {
  lifecycle: {
    ...ofPanelClient,
    inHand: 'namesNobody',
    inClientExport: { as: 'panelAccess', copy: withoutOwners },
    inOfficeExport: false,
  },
  keys: [...panelKeys, 'tokenHash'],
  indexes: [...panelIndexes, ['tokenHash']],
})

/**
 * A request is in hand until its status is zalatwiona. Freeing it from its holder clears the whole
 * of prowadzi, not just the uid. The lists by office, adviser and holder have kiedy second in
 * their index, so they can be read in order of time.
 */
export const panelRequests = serverOnly(panelRequestsCollection, {
  lifecycle: {
    ...ofPanelClient,
    inHand: {
      open: not(field('status').is('zalatwiona')),
      adviser: 'agentUid',
      needs: 'office',
      holders: { 'prowadzi.uid': { prowadzi: null } },
      told: 'server.panel.isYoursAgain',
    },
    inClientExport: { as: 'panelRequests', copy: withoutOwners },
    inOfficeExport: { as: 'prosby_klientow' },
  },
  keys: [...panelKeys, 'prowadzi.uid', 'kiedy', 'status'],
  indexes: [['leadId'], ['orgId', 'kiedy'], ['agentUid', 'kiedy'], ['prowadzi.uid', 'kiedy']],
})

/** What clients have entered of their policies bought elsewhere. */
export const panelPolicies = serverOnly(panelPoliciesCollection, {
  lifecycle: {
    ...ofPanelClient,
    inHand: 'stays',
    inClientExport: { as: 'panelPolicies', copy: withoutOwners },
    inOfficeExport: { as: 'polisy_klientow' },
  },
  keys: panelKeys,
  indexes: panelIndexes,
})
