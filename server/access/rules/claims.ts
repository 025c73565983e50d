import { isBeforeEvent, isReportedEarly, lastDayOfEvent } from '@/core/claims/claimDeadlines'
import { claimDeadlineKinds, isClosed, isMedicalDocumentKind, lataPrzechowaniaDanych } from '@/core/claims/claimKinds'
import {
  allOf,
  anyOf,
  type Condition,
  documentId,
  documentIdIn,
  not,
  type Data,
  type Path,
  type Stored,
  where,
} from '@/core/database/documents'
import { matches } from '@/core/database/query'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  claimDeadlineId,
  claimDeadlinePrefix,
  claimPath,
  claimsCollection,
  hardDeadlinesCollection,
  leadIndexCollection,
  leadPath,
  storagePath,
  userPath,
} from '@/core/database/paths'
import type { DokumentSprawy, SprawaSzkody, WpisMedyczny, ZdarzenieSprawy } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { Lead } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { addYearsIso } from '@/core/time/days'
import { nowIso, warsawToday } from '@/core/time/today'
import { medicalFilesOf } from '../../files/medicalFiles'
import { blankedWithClient, deleted, goesWithParent, ofClientInOffice } from '../../lifecycle/lifecycle'
import type { Actor } from '../actor'
import { claimFieldTypes } from '../records/claimFieldTypes'
import { claimsReadable, mayReadClaim } from '../claimRights'
import { field, valuesAskedFor } from '../conditions'
import { areIds, withoutFields } from '../fields'
import { anything, flag, listOf, longTexts, mapOf, number, oneOf, optional, text, texts } from '../fieldTypes'
import { leadsReadWhole } from '../leadRights'
import { ofServedClients, rolesOn } from '../leads/leadRoles'
import { rulesFor, setWhole, type Attempt, type Rules } from '../rulesFor'

const isOfReader = ({ agentUid }: Stored<Data>, readerUid: string) => agentUid === readerUid

/** The kind of a personal claim tells of the client's health, as a clinic's name does, and only its agent may know. */
function withoutHealthDetails(claim: object): Data {
  const { osobowa, rodzaj, ...rest } = claim as Data
  if (!osobowa) return { ...rest, osobowa, rodzaj }
  const told = withoutFields(rest, ['podrodzaj', 'miejsce', 'przewodnik', 'braki', 'polisy'])
  const wyplaty = (rest.wyplaty as Data[] | undefined)?.map((payout) => withoutFields(payout, ['polisa']))
  return { ...told, ...(wyplaty && { wyplaty }), osobowa, rodzaj: 'inne' }
}

/** What stays as it was when the case was opened; a new owner of the client brings his own name in. */
const fixedFields = ['leadId', 'orgId', 'agentUid', 'agentEmail', 'osobowa', 'createdBy', 'createdAt']

const isEventTooLate = (claim: SprawaSzkody) => claim.dataZdarzenia > lastDayOfEvent(claim, warsawToday())

const decidedDays = ['dataDecyzji', 'dataReklamacji'] as const

export const claims = rulesFor<SprawaSzkody>(claimsCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    handOver: { agent: { uid: 'agentUid', email: 'agentEmail' } },
    inClientExport: {
      as: 'claims',
      copy: (claim, readerUid) => (isOfReader(claim, readerUid) ? claim : withoutHealthDetails(claim)),
    },
    inOfficeExport: { as: 'szkody', copy: withoutHealthDetails },
    officeFolders: [claimsCollection],
    files: ({ id }) => [medicalFilesOf(id)],
    copies: ({ id }) => claimDeadlineKinds.map((kind) => [hardDeadlinesCollection, claimDeadlineId(id, kind)]),
  },
  keys: ['leadId', 'agentUid', 'orgId', 'osobowa', 'deleted', 'usunacDanePo', 'zamknietoAt'],
  indexes: [['leadId', 'agentUid'], ['leadId', 'orgId'], ['agentUid'], ['usunacDanePo']],
  read: claimsReadable,
  async readOnce(me, asked, documents) {
    const advisers = me.advisersServed('clients').map(({ bossUid }) => bossUid)
    const leadIds = valuesAskedFor(asked, 'leadId')
    if (advisers.length === 0 || leadIds.length === 0) return false
    const shared = await documents.list([leadIndexCollection], [documentIdIn(leadIds), leadsReadWhole(me)])
    return allOf(field('agentUid').in(advisers), field('leadId').in(shared.map(({ id }) => id)))
  },
  trim: (me) => ({
    rows: allOf(field('osobowa').is(true), not(field('agentUid').is(me.uid))),
    copy: withoutHealthDetails,
  }),
  authorFields: ['createdBy'],
  async create(me, claim, write) {
    if (isReportedEarly(claim) || isEventTooLate(claim)) return false
    const lead = areIds(claim.leadId) ? await write.after<Lead>(leadPath(claim.leadId)) : null
    return (
      !!lead && rolesOn(me, lead).includes('owner') && claim.agentUid === me.uid && claim.orgId === (lead.orgId ?? '')
    )
  },
  change: (me, before, after, write) =>
    before.agentUid === me.uid &&
    !before.deleted &&
    !write.changesAny(...fixedFields) &&
    !(write.changesAny('dataZdarzenia') && isEventTooLate(after)) &&
    !(write.changesAny('dataZdarzenia', 'dataZgloszeniaTU') && isReportedEarly(after)) &&
    !decidedDays.some((day) => write.changesAny(day) && isBeforeEvent(after[day], after)),
  // By these days the server deletes a claim with its log: written by its agent, they could lie in the past.
  complete: (_me, claim, write) => ({
    ...claim,
    ...(write.changesAny('zamknietoAt') && claim.zamknietoAt && { zamknietoAt: nowIso(write.now) }),
    ...(write.changesAny('usunacDanePo') &&
      claim.usunacDanePo && { usunacDanePo: addYearsIso(warsawToday(write.now), lataPrzechowaniaDanych) }),
  }),
  fields: claimFieldTypes,
})

function claimAbove(collection: Path): Path {
  return claimPath(collection[1])
}

async function claimAfter({ path, after }: Attempt): Promise<SprawaSzkody | null> {
  return after<SprawaSzkody>(claimAbove(path))
}

async function isAgentOfClaim(me: Actor, write: Attempt): Promise<boolean> {
  return (await claimAfter(write))?.agentUid === me.uid
}

const readAsTheClaim: Rules<never>['readOnce'] = async (me, _asked, documents, collection) => {
  const claim = await documents.find<SprawaSzkody>(claimAbove(collection))
  return !!claim && mayReadClaim(me, claim, documents)
}

/** The kinds of claim and of document in it tell of the client's health when the claim is personal. No screen shows them. */
function withoutKinds(event: Data): Data {
  return { ...event, meta: withoutFields(event.meta ?? {}, ['rodzaj']) }
}

const exportedLog = { as: 'zdarzenia', copy: withoutKinds }
const exportedFiles = { as: 'dokumenty' }

export const claimEvents = rulesFor<ZdarzenieSprawy>(`${claimsCollection}/*/zdarzenia`, {
  lifecycle: { ...goesWithParent, inClientExport: exportedLog, inOfficeExport: exportedLog },
  keys: ['kiedy', 'kto'],
  readOnce: readAsTheClaim,
  trim: (me) => ({ rows: not(field('kto').is(me.uid)), copy: (event) => withoutKinds({ ...event }) }),
  authorFields: ['kto', 'ktoEmail'],
  create: (me, _event, write) => isAgentOfClaim(me, write),
  fields: {
    ...texts('kto', 'ktoEmail', 'kiedy'),
    ...longTexts('opis'),
    typ: oneOf(
      'utworzona',
      'status',
      'zgloszonoTU',
      'krok',
      'dokument',
      'dokumentMedyczny',
      'wyplata',
      'notatka',
      'zgoda',
      'migracja',
      'zamknieta',
    ),
    meta: mapOf(anything),
    dlaKlienta: flag,
  },
})

/** Its file is deleted with the record, so the record must name no other. */
function namesFileOfClaim({ sciezka }: DokumentSprawy, { path }: Attempt): boolean {
  const segments = typeof sciezka === 'string' ? sciezka.split('/') : []
  return (
    segments.length === 4 &&
    segments[0] === claimsCollection &&
    segments[2] === path[1] &&
    sciezka === storagePath(...segments) &&
    !sciezka.includes('*')
  )
}

export const claimDocuments = rulesFor<DokumentSprawy>(`${claimsCollection}/*/dokumenty`, {
  // What an agent of another office adds lies under that office, so the claim's own folder is not enough.
  lifecycle: {
    ...goesWithParent,
    inClientExport: exportedFiles,
    inOfficeExport: exportedFiles,
    files: ({ sciezka }) => [sciezka as string],
  },
  keys: ['kiedy'],
  readOnce: readAsTheClaim,
  authorFields: ['dodal'],
  create: async (me, document, write) =>
    !isMedicalDocumentKind(document.rodzaj) && namesFileOfClaim(document, write) && isAgentOfClaim(me, write),
  async remove(me, _document, write) {
    const claim = await claimAfter(write)
    return claim?.agentUid === me.uid && !isClosed(claim)
  },
  fields: {
    ...texts('nazwa', 'rodzaj', 'sciezka', 'typ', 'dodal', 'kiedy'),
    rozmiar: number,
    odczytAI: anything,
  },
})

/** Nobody but the claim's agent gets any of it: not his manager, not the super administrator, not the support. */
export const claimHealthRecords = rulesFor<WpisMedyczny>(`${claimsCollection}/*/medyczne`, {
  lifecycle: { ...goesWithParent, inBackup: false, inClientExport: { as: 'medyczne', isFor: isOfReader } },
  private: true,
  supportGets: 'nothing',
  keys: ['typ', 'kiedy'],
  async readOnce(me, _asked, documents, collection) {
    return (await documents.find<SprawaSzkody>(claimAbove(collection)))?.agentUid === me.uid
  },
  authorFields: ['kto'],
  ...setWhole(async (me, entry, write) => {
    const [claim, stored] = await Promise.all([claimAfter(write), write.before<WpisMedyczny>(write.path)])
    const isServers = entry.typ === 'dokument' || stored?.typ === 'dokument'
    return (
      !isServers && claim?.agentUid === me.uid && !claim.deleted && claim.osobowa && claim.zgodaMedyczna?.jest === true
    )
  }),
  fields: {
    ...texts('kto', 'kiedy'),
    typ: oneOf('opis', 'notatka', 'dokument'),
    ...optional({ ...texts('nazwa', 'rodzaj'), ...longTexts('opis', 'rozpoznanie'), dniSzpitala: number }),
  },
})

/** His own, and those of the advisers he serves, but for clients whom they keep to themselves. */
function inHisHands(me: Actor): Condition {
  const advisers = me.advisersServed()
  return anyOf(
    field('ownerUid').is(me.uid),
    allOf(where('leadId', '==', null), field('ownerUid').in(advisers.map(({ bossUid }) => bossUid))),
    ofServedClients(advisers, 'ownerUid'),
  )
}

function namesOneOwner(me: Actor, { ownerUid, ownerEmail }: HardDeadline): boolean {
  return ownerUid === me.uid ? ownerEmail === me.email : me.serves(ownerUid) && me.serves(ownerEmail)
}

/** Whoever works on a client, also his manager or a colleague to whom he is lent, has his adviser reminded. */
async function namesAdviserOfClient(
  { leadId, ownerUid, ownerEmail }: HardDeadline,
  { before, after }: Attempt,
): Promise<boolean> {
  const lead = areIds(leadId, ownerUid) ? await after<Lead>(leadPath(leadId!)) : null
  if (lead?.agentUid !== ownerUid) return false
  const adviser = await before<UserProfile>(userPath(ownerUid))
  return toLowerTrimmed(adviser?.email) === ownerEmail
}

/** A claim's deadlines lie under ids that anybody could work out, so only its agent may take them. */
async function isFreeToTake(me: Actor, { szkodaId, szkodaTermin }: HardDeadline, write: Attempt): Promise<boolean> {
  if (!write.id.startsWith(claimDeadlinePrefix)) return !szkodaId
  if (!areIds(szkodaId, szkodaTermin) || write.id !== claimDeadlineId(szkodaId!, szkodaTermin!)) return false
  return (await write.after<SprawaSzkody>(claimPath(szkodaId!)))?.agentUid === me.uid
}

/** "`" is the character after "_". */
const isOfClaim = allOf(
  where(documentId, '>=', claimDeadlinePrefix),
  where(documentId, '<', claimDeadlinePrefix.replace('_', '`')),
)

export const hardDeadlines = rulesFor<HardDeadline>(hardDeadlinesCollection, {
  lifecycle: {
    ...ofClientInOffice,
    inHand: 'stays',
    client: blankedWithClient({
      leadName: '',
      title: 'Termin dotyczył klienta, którego dane usunięto.',
      consequence: '',
      notes: '',
      closeNote: '',
      towarzystwo: '',
      numerSzkody: '',
      miejsce: '',
    }),
    handOver: {
      agent: { uid: 'ownerUid', email: 'ownerEmail', name: 'ownerName' },
      // A closed deadline of a claim opens again when the claim's agent changes a date in it.
      open: anyOf(field('status').is('active'), isOfClaim),
      staysWithSeller: true,
    },
    office: deleted(({ uid }) => field('ownerUid').is(uid)),
    inClientExport: false,
    inOfficeExport: false,
  },
  keys: ['leadId', 'ownerUid', 'ownerEmail', 'createdAt', 'status', 'date', 'secretariatMode'],
  indexes: [['leadId'], ['ownerUid', 'createdAt'], ['status', 'date']],
  read: inHisHands,
  authorFields: ['createdBy'],
  create: async (me, deadline, write) =>
    (namesOneOwner(me, deadline) || (await namesAdviserOfClient(deadline, write))) && isFreeToTake(me, deadline, write),
  change: (me, before, after, write) =>
    matches(inHisHands(me), before, write.id) &&
    !write.changesAny('ownerUid', 'ownerEmail', 'orgId', 'leadId', 'szkodaId', 'szkodaTermin', 'createdBy') &&
    (!write.changesAny('closedBy') || !after.closedBy || write.isAuthor(after.closedBy)) &&
    // The server notes the reminders that went out. A deadline that moves or opens again starts anew.
    (!write.changesAny('remindersSent') || (write.changesAny('date', 'status') && after.remindersSent.length === 0)),
  remove: (me, { ownerUid }) => ownerUid === me.uid,
  fields: {
    ...texts('orgId', 'ownerUid', 'ownerEmail', 'ownerName', 'leadName', 'date'),
    ...longTexts('title', 'consequence'),
    ...texts('createdAt', 'createdBy'),
    ...longTexts('notes', 'closeNote'),
    steps: listOf(number),
    remindersSent: listOf(number),
    kind: oneOf('polisa', 'skladka', 'szkoda', 'oferta', 'umowa', 'platnosc', 'urzad', 'prawny', 'inny'),
    status: oneOf('active', 'done', 'missed'),
    ...optional({
      secretariatMode: oneOf('private', 'shared'),
      leadId: text,
      closedAt: text,
      closedBy: text,
      szkodaId: text,
      szkodaTermin: text,
      ...texts('szkodaData', 'towarzystwo', 'numerSzkody', 'miejsce', 'wpisId'),
      closedByClaim: flag,
    }),
  },
})
