// A recommended client: from the referrer, from the client himself, or typed in by the agent.
import { where, type Writer } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { initialEntryId, makeHistoryEntry } from '@/core/leads/leadHistory'
import {
  consentsCollection,
  leadIndexCollection,
  leadPath,
  referralsCollection,
  referrersCollection,
} from '@/core/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { callerPhoneKey } from '@/core/phoneNumbers'
import { zaokraglij2 } from '@/core/formatAmounts'
import { liczbaZTekstu } from '@/core/readAmounts'
import type { ConsentRecord, LeadFields, LeadIndexRecord } from '@/core/records/lead'
import type { Naliczenie, Polecenie, ProfilPolecajacego, WynagrodzeniePolecajacego } from '@/core/records/referrer'
import { imieIInicjal } from '@/core/referrers/referrers'
import { pelneZdanieWynagrodzenia } from '@/core/referrers/referrerTerms'
import { translate } from '@/core/text'
import { isoDateInDays, nowIso } from '@/core/time/today'
import type { Documents } from '../database/contract'
import { Refusal } from '../functions/frame/Refusal'
import { agentFieldsOf, demandOpenReferrer, officeOfReferrer } from './officeOfReferrer'
import type { ReferredContact } from './referredContact'

const validDays = 30

/** A client who gave his contact himself has agreed to these. */
type Consents = readonly Pick<ConsentRecord, 'content'>[]

/** Whether the office knew the number already. Then there is no new card, and nothing is due. */
export function acceptReferral(
  documents: Documents,
  referrerId: string,
  contact: ReferredContact,
  consents: Consents = [],
): Promise<{ znany: boolean }> {
  return documents.transaction(async (tx) => {
    const referrer = await tx.find<ProfilPolecajacego>([referrersCollection, referrerId])
    if (!referrer) throw new Refusal(400, translate('server.unknownRecord'))
    const office = await officeOfReferrer(tx, referrer)
    demandOpenReferrer(referrer, office)
    const { orgId } = referrer
    const owner = agentFieldsOf(office.agent)

    // Without this common document two referrals of one person at the same moment would both be new.
    const turnPath = ['referral_turns', isRealOfficeId(orgId) ? orgId : referrer.agentUid]
    const turn = await tx.find<{ count: number }>(turnPath)
    tx.set(turnPath, { count: (turn?.count ?? 0) + 1 })
    const known = await findKnown(documents, referrer, contact.telefon)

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
    if (!known) {
      const lead = leadOf(contact, referrer, polecenieId)
      const leadOrgId = isRealOfficeId(orgId) ? orgId : officeIdOf(office.agent)
      tx.create(leadPath(leadId), { ...lead, ...owner, orgId: leadOrgId })
      storeConsents(tx, consents, { leadId, leadName: lead.name, email: contact.email, orgId: leadOrgId })
    }
    return { znany: !!known }
  })
}

/** An agent who works alone knows his own clients only: the office id of such agents is the same for all. */
async function findKnown(documents: Documents, { orgId, agentUid }: ProfilPolecajacego, phone: string) {
  const whose = isRealOfficeId(orgId) ? where('orgId', '==', orgId) : where('agentUid', '==', agentUid)
  const sameNumber = where('phoneKey', '==', callerPhoneKey(phone))
  const found = await documents.list<LeadIndexRecord>([leadIndexCollection], [whose, sameNumber])
  return found.find(({ deleted, isSystemHidden, isDemo }) => !deleted && !isSystemHidden && !isDemo)
}

/** A reward for each contact is due at once; all others come with a sale. */
function accrualOfContact(terms: WynagrodzeniePolecajacego): Naliczenie {
  if (terms.typ !== 'kwota_za_kontakt') return { status: 'brak', kwota: null }
  return {
    status: 'do_zatwierdzenia',
    kwota: zaokraglij2(liczbaZTekstu(terms.wartosc) || 0),
    podstawa: pelneZdanieWynagrodzenia(terms),
    kiedy: nowIso(),
    kto: 'KELVO',
  }
}

function leadOf(contact: ReferredContact, referrer: ProfilPolecajacego & { id: string }, polecenieId: string) {
  const { imie, nazwisko, telefon, email, miejscowosc, temat, notatka } = contact
  const from = `KLIENT Z POLECENIA. Polecił: ${imieIInicjal(referrer.imie, referrer.nazwisko)}. Temat: ${temat}.`
  const entry = makeHistoryEntry('system', [from, notatka].filter(Boolean).join('\n'), 'KELVO')
  return {
    name: `${imie} ${nazwisko}`,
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
    history: [{ ...entry, id: initialEntryId }],
    documents: [],
    meetings: [],
  } satisfies LeadFields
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
