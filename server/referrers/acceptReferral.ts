// A recommended client: from the referrer, from the client himself, or typed in by the agent.
import { arrayUnion, type Stored, type Transaction, where, type Writer } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { initialEntryId, makeHistoryEntry } from '@/core/leads/leadHistory'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import {
  consentsCollection,
  dataPath,
  leadIndexCollection,
  leadPath,
  referralsCollection,
  referrersCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { namesAgree } from '@/core/people/people'
import { czyRolaMenadzera, isRealOfficeId, officeIdOf, roleMenadzerskie } from '@/core/people/roles'
import { callerPhoneKey } from '@/core/contact/phoneNumbers'
import type { ConsentRecord, HistoryEntry, LeadFields, LeadIndexRecord } from '@/core/records/lead'
import type { Naliczenie, Polecenie, ProfilPolecajacego, WynagrodzeniePolecajacego } from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { imieIInicjal } from '@/core/referrers/referrers'
import { pelneZdanieWynagrodzenia, rewardValue } from '@/core/referrers/referrerTerms'
import { minutaMs } from '@/core/time/days'
import { isoDateInDays, nowIso } from '@/core/time/today'
import type { Documents } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { pushOnceIn } from '../pushTo'
import { say, sayTo } from '../say'
import type { Services } from '../services'
import { agentFieldsOf, demandOpenReferrer, officeOfReferrer } from './officeOfReferrer'
import type { ReferredContact } from './referredContact'

const validDays = 30

/** A client who gave his contact himself has agreed to these. */
type Consents = readonly Pick<ConsentRecord, 'content'>[]

/** Whoever typed the contact in at the office. */
interface Author {
  uid: string
  email: string
}

type Known = Stored<LeadIndexRecord>

/** Whether the office knew the number already. Then there is no new card, and nothing is due; his agent is told. */
export async function acceptReferral(
  services: Pick<Services, 'counters' | 'documents' | 'log' | 'providers' | 'settings'> & { caller: Author | null },
  referrerId: string,
  contact: ReferredContact,
  consents: Consents = [],
): Promise<{ znany: boolean }> {
  const known = await services.documents.transaction((tx) =>
    store(services.documents, tx, referrerId, contact, consents, services.caller),
  )
  const { agentUid } = known ?? {}
  if (known && agentUid && agentUid !== services.caller?.uid)
    await tellAgent(services, known.id, nameOfContact(contact), agentUid)
  return { znany: !!known }
}

async function store(
  documents: Documents,
  tx: Transaction,
  referrerId: string,
  contact: ReferredContact,
  consents: Consents,
  author: Author | null,
): Promise<Known | null> {
  const referrer = await tx.find<ProfilPolecajacego>([referrersCollection, referrerId])
  if (!referrer) throw new Refusal(400, say('server.unknownRecord'))
  const office = await officeOfReferrer(tx, referrer)
  demandOpenReferrer(referrer, office)
  const { orgId } = referrer
  const agent = office.agent ?? (await managerOf(documents, orgId))
  const owner = agentFieldsOf(agent)

  // Without this common document two referrals of one person at the same moment would both be new.
  const turnPath = ['referral_turns', isRealOfficeId(orgId) ? orgId : referrer.agentUid]
  const turn = await tx.find<{ count: number }>(turnPath)
  tx.set(turnPath, { count: (turn?.count ?? 0) + 1 })
  const known = await findKnown(documents, referrer, contact)

  const [polecenieId, leadId] = [newId(), newId()]
  const referral: Polecenie = {
    polecajacyId: referrerId,
    orgId,
    ...owner,
    klient: { imie: contact.imie, inicjal: contact.nazwisko[0], temat: contact.temat },
    etapDlaPolecajacego: 'przyjete',
    warunki: referrer.wynagrodzenie,
    utworzono: nowIso(),
    ...(known
      ? { znany: true, znanyLeadId: known.id }
      : { znany: false, leadId, naliczenie: accrualOfContact(referrer.wynagrodzenie) }),
  }
  tx.create([referralsCollection, polecenieId], referral)
  if (known) {
    // He waits for a call as much as a new client does, and what he wrote must not be lost.
    const leadName = nameOfContact(contact)
    // A family often shares one number, and somebody must ask for the right one.
    const whoWaits = namesAgree(known.name, leadName) ? 'klient czeka na telefon' : `na telefon czeka ${leadName}`
    const entry = entryOf(contact, referrer, `PONOWNE POLECENIE, ${whoWaits}.`, consents)
    tx.update(leadPath(known.id), { history: arrayUnion(entry) })
    storeConsents(tx, consents, { leadId: known.id, leadName, email: contact.email, orgId: known.orgId ?? orgId })
    return known
  }
  const lead = leadOf(contact, referrer, polecenieId, consents)
  const leadOrgId = isRealOfficeId(orgId) ? orgId : officeIdOf(agent)
  tx.create(leadPath(leadId), { ...lead, ...owner, orgId: leadOrgId, ...(author && { createdBy: author.email }) })
  storeConsents(tx, consents, { leadId, leadName: lead.name, email: contact.email, orgId: leadOrgId })
  return null
}

const nameOfContact = ({ imie, nazwisko }: ReferredContact) => `${imie} ${nazwisko}`

/**
 * The client was promised a call: when the referrer's agent has left, the office's manager sees to it. A director has
 * other offices too, and only steps in where there is none.
 */
async function managerOf(documents: Documents, orgId: string): Promise<Stored<UserProfile> | null> {
  const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
  const inCharge = staff.filter((person) => czyRolaMenadzera(person) && !person.isBlocked)
  const own = inCharge.filter(({ strukturaId }) => !strukturaId)
  const managers = own.length > 0 ? own : inCharge
  return managers.find(({ role }) => role === roleMenadzerskie[0]) ?? managers[0] ?? null
}

/** The referral is stored by now, so a phone that cannot be reached is no failure of it. */
async function tellAgent(
  services: Pick<Services, 'counters' | 'documents' | 'log' | 'providers' | 'settings'>,
  leadId: string,
  whoWaits: string,
  agentUid: string,
): Promise<void> {
  try {
    const agent = await services.documents.find<UserProfile>(userPath(agentUid))
    await pushOnceIn(minutaMs, ['lead-push', agentUid], services, agent, {
      type: 'NEW_LEAD',
      title: sayTo(agent)('server.referrers.knownWaitsTitle'),
      body: whoWaits,
      data: { leadId },
      sound: true,
    })
  } catch (error) {
    services.log.warn({ error: String(error) }, 'A push about a referral failed')
  }
}

/**
 * Of a family with one number, whoever has the name. An agent who works alone knows his own clients only: the office id of
 * such agents is the same for all.
 */
async function findKnown(
  documents: Documents,
  { orgId, agentUid }: ProfilPolecajacego,
  contact: ReferredContact,
): Promise<Known | undefined> {
  const whose = isRealOfficeId(orgId) ? where('orgId', '==', orgId) : where('agentUid', '==', agentUid)
  const sameNumber = where('phoneKeys', 'array-contains', callerPhoneKey(contact.telefon))
  const found = await documents.list<LeadIndexRecord>([leadIndexCollection], [whose, sameNumber])
  const clients = found.filter(isCountedClient)
  return clients.find(({ name }) => namesAgree(name, nameOfContact(contact))) ?? clients[0]
}

/** A reward for each contact is due at once; all others come with a sale. */
function accrualOfContact(terms: WynagrodzeniePolecajacego): Naliczenie {
  if (terms.typ !== 'kwota_za_kontakt') return { status: 'brak', kwota: null }
  return {
    status: 'do_zatwierdzenia',
    kwota: rewardValue(terms) ?? 0,
    podstawa: pelneZdanieWynagrodzenia(terms),
    kiedy: nowIso(),
    kto: 'KELVO',
  }
}

function entryOf(
  { temat, notatka }: ReferredContact,
  referrer: ProfilPolecajacego,
  title: string,
  consents: Consents,
): HistoryEntry {
  // The initial brings its own full stop.
  const from = `${title} Polecił: ${imieIInicjal(referrer.imie, referrer.nazwisko)} Temat: ${temat}.`
  const own = consents.length > 0 && 'Klient sam zostawił kontakt w formularzu, prosi o telefon i wyraził zgody:'
  const lines = [from, notatka, own, ...consents.map(({ content }) => `„${content}”`)]
  return makeHistoryEntry('system', lines.filter(Boolean).join('\n'), 'KELVO')
}

function leadOf(
  contact: ReferredContact,
  referrer: Stored<ProfilPolecajacego>,
  polecenieId: string,
  consents: Consents,
): LeadFields & { name: string } {
  const { telefon, email, miejscowosc, temat, notatka } = contact
  return {
    name: nameOfContact(contact),
    phone: telefon,
    email,
    city: miejscowosc,
    needs: temat === 'Inne' ? '' : temat,
    message: notatka,
    source: 'Polecenie',
    clientType: 'Osoba',
    polecenieId,
    polecajacyId: referrer.id,
    status: 'Nowy',
    createdAt: nowIso(),
    validUntil: isoDateInDays(validDays),
    isSystemHidden: false,
    deleted: false,
    history: [{ ...entryOf(contact, referrer, 'KLIENT Z POLECENIA.', consents), id: initialEntryId }],
    documents: [],
    meetings: [],
    // The form told him who will have his data.
    ...(consents.length > 0 && { infoRodo: { kiedy: nowIso(), sposob: 'formularz' } }),
  }
}

function storeConsents(
  writer: Writer,
  consents: Consents,
  client: Pick<ConsentRecord, 'leadId' | 'leadName' | 'email' | 'orgId'>,
): void {
  for (const { content } of consents) {
    const consent: ConsentRecord = {
      ...client,
      content,
      channel: 'web',
      registeredBy: 'KELVO',
      registeredAt: nowIso(),
    }
    writer.create([consentsCollection, newId()], consent)
  }
}
