/*
 * Creates people who recommend clients, gives each an agreement and a profile, and then turns
 * existing demo clients into their referrals. The reward of each referral is worked out by
 * referralAfter from the client's real course, so the amounts follow from the data and are not
 * typed in. Referrers must be stored before their referrals, which copy their id and terms, and
 * one set of taken clients runs through all samples so that no client is recommended by two
 * people.
 */
import { leadPath, referralsCollection, referrersCollection, userPath } from '@/core/database/paths'
import type { Stored } from '@/core/database/documents'
import type {
  Polecenie,
  ProfilPolecajacego,
  StatusNaliczenia,
  WynagrodzeniePolecajacego,
} from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { wbudowanyWzorUmowy } from '@/core/referrers/builtInAgreement'
import {
  agreementFile,
  agreementPath,
  agreementPdf,
  readAgreement,
  type StoredAgreement,
} from '../../referrers/agreement'
import { referralAfter, stageOf } from '../../referrers/referralProgress'
import { newZoneCode } from '../../referrers/zoneCode'
import type { DemoClient } from '../clients/clientEvents'
import type { DemoOffice, DemoStep } from '../demoStep'
import type { DemoPerson } from '../staff'

/**
 * The condition defaults to payment of the first premium; only the sample paid on signing names
 * another one.
 */
const terms = (
  typ: WynagrodzeniePolecajacego['typ'],
  wartosc: number,
  warunek: WynagrodzeniePolecajacego['warunek'] = 'po_oplaceniu_1_skladki',
): WynagrodzeniePolecajacego => ({ typ, wartosc, warunek, opis: '' })

/**
 * The part of a profile that is written by hand, plus three controls for this step: whose referrer
 * it is, how many clients he should bring, and whether he accepted the agreement. The type true
 * allows the last to be present or absent but never false.
 */
type Sample = Pick<ProfilPolecajacego, 'imie' | 'nazwisko' | 'firma' | 'status' | 'wynagrodzenie'> & {
  agent: 'agent' | 'agent2'
  clients: number
  hasAccepted?: true
}

/**
 * The samples differ in status and in the kind of reward. Teresa is only invited, so she has no
 * clients and no accepted agreement. The first three share one agent and therefore draw from the
 * same pool of clients.
 */
const samples: Sample[] = [
  {
    agent: 'agent',
    imie: 'Halina',
    nazwisko: 'Dąbek',
    firma: 'Biuro rachunkowe Bilans',
    status: 'aktywny',
    wynagrodzenie: terms('procent_skladki', 5),
    clients: 7,
    hasAccepted: true,
  },
  {
    agent: 'agent',
    imie: 'Marek',
    nazwisko: 'Sroka',
    firma: 'Auto Serwis Sroka',
    status: 'aktywny',
    wynagrodzenie: terms('kwota_za_sprzedaz', 150, 'po_zawarciu'),
    clients: 4,
    hasAccepted: true,
  },
  {
    agent: 'agent',
    imie: 'Teresa',
    nazwisko: 'Lis',
    firma: '',
    status: 'zaproszony',
    wynagrodzenie: terms('kwota_za_kontakt', 50),
    clients: 0,
  },
  {
    agent: 'agent2',
    imie: 'Paweł',
    nazwisko: 'Jeleń',
    firma: 'Deweloper Zielone Wzgórza',
    status: 'wstrzymany',
    wynagrodzenie: terms('procent_prowizji', 20),
    clients: 3,
  },
]

/**
 * Gives an empty string unless the client's stage is sprzedane and a sale date exists. An empty
 * string sorts before any date, so in descending order clients without a sale end up last.
 */
const soldAt = ({ lead }: DemoClient) => String((stageOf(lead) === 'sprzedane' && lead.soldAt) || '')

/** One after the other: what becomes of the rewards for sales. */
const decisions: StatusNaliczenia[] = ['do_zatwierdzenia', 'do_wyplaty', 'wyplacone']

/** People who recommend clients, what became of their referrals, and what they are owed. */
export default {
  order: 70,
  // Samples run strictly one after another, because each choice of clients depends on what earlier
  // samples have taken.
  async fill(office) {
    const taken = new Set<string>()
    for (const [place, sample] of samples.entries()) {
      const agent = office.people[sample.agent]
      const referrer = await storeReferrer(office, sample, agent, place)
      const isFree = ({ id, agent: owner, lead }: DemoClient) =>
        owner === agent && !taken.has(id) && lead.clientType === 'Osoba'
      // The newest sales first, so that there is something to pay.
      const clients = office.clients.filter(isFree).toSorted((a, b) => soldAt(b).localeCompare(soldAt(a)))
      // Takes the larger half from the front of the list, where the newest sales are, and the next
      // line takes the smaller half from the back, where clients without a sale are. Seven clients
      // mean four from the front and three from the back. The halves stay apart as long as the
      // pool holds at least as many clients as the sample asks for.
      const sold = clients.slice(0, Math.ceil(sample.clients / 2))
      const open = clients.toReversed().slice(0, Math.floor(sample.clients / 2))
      // The decisions repeat in threes: positions 0, 1 and 2 get approval pending, to be paid and
      // paid, and position 3 starts again. For a referral without a reward the decision has no
      // effect.
      for (const [n, client] of [...sold, ...open].entries()) {
        taken.add(client.id)
        await storeReferral(office, referrer, client, decisions[n % decisions.length])
      }
    }
  },
} satisfies DemoStep

/**
 * The controls agent and clients are pulled out under unused names so that they do not reach the
 * stored profile; hasAccepted is used here but not stored either.
 */
async function storeReferrer(
  { documents, orgId, clock, storeFile }: DemoOffice,
  { agent: _agent, clients: _clients, hasAccepted, ...person }: Sample,
  agent: DemoPerson,
  place: number,
): Promise<Stored<ProfilPolecajacego>> {
  // Later samples start on later working days: place 0 at workday -60, place 3 at workday -57. The
  // same moment serves as creation, invitation and acceptance.
  const at = clock.moment(clock.workday(-60 + place), 10 * 60)
  const ofAgent = { orgId, agentUid: agent.uid }
  const referrer: Stored<ProfilPolecajacego> = {
    ...person,
    ...ofAgent,
    id: `polecajacy-${place + 1}`,
    telefon: `+4860010030${place + 1}`,
    email: `polecajacy${place + 1}@poczta.example`,
    agentEmail: agent.email,
    umowa: { status: 'do_akceptacji', wersja: 1 },
    // Ready-made codes would open the same links on every installation.
    kod: newZoneCode(),
    zaproszenie: { kiedy: at },
    utworzono: at,
    ...(hasAccepted && { ostatnieLogowanie: clock.moment(clock.workday(-2), 18 * 60) }),
  }
  // The agreement is a document of its own and has to exist before the acceptance below updates
  // it.
  const agreement: StoredAgreement = { ...ofAgent, wzor: wbudowanyWzorUmowy }
  await documents.set(agreementPath(referrer.id), agreement)
  // Acceptance leaves matching traces in three places: the PDF, przyjeta in the agreement and
  // umowa in the profile. All three use the same text, digest, moment or version 1, so change them
  // together.
  if (hasAccepted) {
    const { tresc, skrot } = await readAgreement(documents, referrer, at)
    const plikPdf = agreementFile(referrer, 1)
    const pdf = await agreementPdf(documents, referrer, { tresc, skrot, status: 'zaakceptowana', zaakceptowana: at })
    await storeFile(plikPdf, pdf)
    await documents.update(agreementPath(referrer.id), { przyjeta: { tresc, skrot, wersja: 1, kiedy: at } })
    referrer.umowa = { status: 'zaakceptowana', wersja: 1, zaakceptowana: at, plikPdf }
  }
  // The id becomes the document's key and is left out of its fields, while the caller gets the
  // object with the id still in it.
  const { id, ...profile } = referrer
  await documents.set([referrersCollection, id], profile)
  return referrer
}

/**
 * Starts from a neutral referral without a reward, lets referralAfter bring it up to the client's
 * present stage, and then links client and referral with each other.
 */
async function storeReferral(
  { documents, random }: DemoOffice,
  referrer: Stored<ProfilPolecajacego>,
  { id: leadId, lead, agent }: DemoClient,
  decision: StatusNaliczenia,
): Promise<void> {
  // The first word is the first name and the second the surname, of which only the initial is
  // kept: Anna Nowak becomes Anna and N. A missing name gives two empty strings.
  const [imie = '', nazwisko = ''] = (lead.name ?? '').split(' ')
  const made: Polecenie = {
    polecajacyId: referrer.id,
    orgId: referrer.orgId,
    agentUid: agent.uid,
    agentEmail: agent.email,
    leadId,
    klient: { imie, inicjal: nazwisko[0] ?? '', temat: random.pick(['Dom', 'Auto', 'Życie', 'Firma']) },
    znany: false,
    etapDlaPolecajacego: 'przyjete',
    warunki: referrer.wynagrodzenie,
    naliczenie: { status: 'brak', kwota: null },
    utworzono: lead.createdAt,
    sprzedanoKiedy: lead.soldAt,
  }
  // The agent's financial preferences take part in the calculation; without a profile undefined is
  // passed on.
  const profile = await documents.find<UserProfile>(userPath(agent.uid))
  const referral = { ...made, ...referralAfter(made, lead, stageOf(lead), profile?.financialPreferences) }
  // Moves on only a reward that awaits approval and has a known amount. Everything else keeps the
  // state referralAfter gave it, so nothing without an amount can appear as paid.
  if (referral.naliczenie?.status === 'do_zatwierdzenia' && referral.naliczenie.kwota !== null) {
    referral.naliczenie = { ...referral.naliczenie, status: decision }
  }
  const polecenieId = random.id()
  // Both sides of the link are written in one batch: the referral holds leadId, and the client
  // gets polecenieId and polecajacyId.
  await documents.batch((batch) => {
    batch.create([referralsCollection, polecenieId], referral)
    batch.update(leadPath(leadId), { source: 'Polecenie', polecenieId, polecajacyId: referrer.id })
  })
}
