/*
 * Plays the history of the contact exchange through the same functions that serve real trades,
 * instead of writing finished records. Wallets and pools are filled first, then all contacts are
 * offered, and after that come purchases, complaints, decisions and resales. The order matters,
 * since a complaint needs a purchase, a decision needs a complaint and a resale needs an owner.
 * Samples carry their age in hours, from which the moments of offer and purchase are worked out.
 */
import type { ListingDetails, SettlementType } from '@/core/records/exchange'
import { newId } from '@/core/database/ids'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { marketLeadId } from '@/core/leads/marketLeads'
import { leadPath } from '@/core/database/paths'
import type { Policy } from '@/core/records/policy'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { buyListing } from '../../exchange/buyListing'
import { decideComplaint } from '../../exchange/decideComplaint'
import { fileComplaint } from '../../exchange/fileComplaint'
import { listLead } from '../../exchange/listLead'
import { listingPath, stockListing } from '../../exchange/marketRecords'
import { creditPool, poolId, shareOut } from '../../money/pools'
import { book } from '../../money/wallets'
import type { DemoOffice, DemoStep } from '../demoStep'
import type { DemoPerson } from '../staff'
import { strukturaId } from '../structure'

/**
 * Price is in whole PLN. The age counts back from the clock's now and may be a fraction, so 0.5 is
 * half an hour ago.
 */
interface Sample extends Partial<ListingDetails> {
  id: string
  name: string
  price: number
  hoursAgo: number
}

/**
 * These are offered and never bought here, so they stay on sale.
 */
const samples: readonly Sample[] = [
  {
    ...{ id: 'demo-zycie', name: 'Alicja Borowska', price: 60, hoursAgo: 0.5, category: 'Życie', location: 'Poznań' },
    ...{ clientAge: 36, profession: 'Umowa o pracę', childAge: '4 i 7 lat', leadSource: 'Formularz internetowy' },
    verifiedDesc: 'Dwoje dzieci i kredyt na mieszkanie. Chce wiedzieć, ile kosztuje ochrona na 600 tys. zł.',
    ...{ coverageAmount: '600 000', monthlyPremium: '180', preferredMeeting: 'Zdalnie', preferredContactTime: '17:00' },
    ...{ openToFullService: 'Tak, chętnie', otherInsurance: ['Mieszkanie', 'Samochód'], healthIssues: 'Brak' },
    formularzKlienta: { cel: 'Ochrona rodziny', suma: '600 000' },
  },
  {
    ...{ id: 'demo-dom', name: 'Tomasz Rybak', price: 40, hoursAgo: 3, category: 'Majątek', location: 'Kraków' },
    ...{ clientAge: 51, profession: 'Własna działalność', leadSource: 'Rozmowa telefoniczna' },
    ...{ coverageScope: 'Dom 160 m² z panelami', policyGoal: 'Polisa kończy się w tym miesiącu', monthlyPremium: 90 },
    notes: 'Prosi o telefon przed 15:00.',
  },
  {
    ...{ id: 'demo-firma', name: 'Renata Sikora', price: 90, hoursAgo: 20, category: 'Firma', location: 'Gdynia' },
    ...{
      clientAge: 44,
      profession: 'Prezes spółki',
      leadSource: 'Polecenie klienta',
      preferredMeeting: 'W biurze klienta',
    },
    verifiedDesc:
      'Hurtownia z 12 pracownikami. Porównuje OC działalności i ochronę magazynu, decyzja do końca kwartału.',
    alertNote: 'Rozmawiać tylko z panią prezes, nie z księgowością.',
    openToFullService: 'Może, zależy od oferty',
  },
  {
    ...{ id: 'demo-kredyt', name: 'Kamil Urban', price: 50, hoursAgo: 30, category: 'Kredyt', location: 'Wrocław' },
    ...{ clientAge: 29, profession: 'Umowa o pracę', leadSource: 'Czat na stronie', monthlyPremium: '120' },
    coverageScope: 'Ubezpieczenie do kredytu 480 tys. zł',
  },
  {
    ...{ id: 'demo-grupa', name: 'Beata Lis', price: 100, hoursAgo: 55, category: 'Grupowe', location: 'Łódź' },
    ...{ profession: 'Kierowniczka kadr', leadSource: 'Formularz internetowy' },
    verifiedDesc: 'Szuka grupówki dla 35 osób. Obecna polisa jest za droga.',
  },
  {
    ...{ id: 'demo-auto', name: 'Marcin Gajda', price: 30, hoursAgo: 80, category: 'Komunikacja', location: 'Lublin' },
    ...{ clientAge: 33, profession: 'Umowa o pracę', leadSource: 'Inne źródło' },
    coverageScope: 'OC i AC dla dwóch samochodów',
  },
]

/**
 * The first adviser buys all three. The second of them ends with an open complaint and the third
 * with a rejected one.
 */
const forAgent: readonly Sample[] = [
  {
    ...{ id: 'demo-kupiony', name: 'Ewelina Maj', price: 50, hoursAgo: 30, category: 'Życie', location: 'Poznań' },
    verifiedDesc: 'Samotna mama, chce zabezpieczyć córkę na czas studiów.',
    ...{ clientAge: 41, preferredContactTime: '18:30', preferredMeeting: 'Zdalnie' },
  },
  {
    ...{ id: 'demo-reklamacja', name: 'Paweł Kos', price: 40, hoursAgo: 70, category: 'Majątek', location: 'Konin' },
    verifiedDesc: 'Szuka ubezpieczenia mieszkania pod wynajem.',
  },
  {
    ...{ id: 'demo-odrzucona', name: 'Iwona Czech', price: 50, hoursAgo: 290, category: 'Firma', location: 'Kalisz' },
    verifiedDesc: 'Prowadzi salon fryzjerski, pyta o OC i szyby.',
  },
]

/**
 * Bought by the second adviser and put on sale again, then left there without a new buyer.
 */
const forResale: Sample = {
  ...{
    id: 'demo-odsprzedaz',
    name: 'Grzegorz Pawlik',
    price: 50,
    hoursAgo: 200,
    category: 'Życie',
    location: 'Leszno',
    region: 'Wielkopolskie',
  },
  ...{ clientAge: 47, profession: 'Własna działalność' },
  verifiedDesc: 'Chce podwyższyć sumę na życie przed końcem roku.',
}

/** Sold on to a colleague, who complained and got his money back. */
const returned: Sample = {
  ...{ id: 'demo-zwrot', name: 'Henryk Dudziak', price: 40, hoursAgo: 150, category: 'Majątek', location: 'Piła' },
  coverageScope: 'Domek letniskowy',
}

/** Sold on for a part of the commission. What her first adviser had sold her stays in his month. */
const shared: Sample = {
  ...{ id: 'demo-podzial', name: 'Lidia Wrona', price: 50, hoursAgo: 60, category: 'Firma', location: 'Gniezno' },
  coverageScope: 'Pracownia krawiecka z trzema maszynami',
}

/** Contacts on sale and money for them, what the first adviser bought, and the pools of the office and the structure. */
export default {
  order: 120,
  async fill(office) {
    const { documents, people, orgId } = office
    const { agent, agent2, manager, owner, director } = people
    // Comes before any purchase, so that both buyers have money of their own.
    for (const person of [agent, agent2]) await giveOwnMoney(office, person, 300)
    // Amounts are in hundredths of a PLN, so 500_00 is 500 PLN. The pool has to be filled before
    // shareOut gives from it: the bonuses of 120 and 90 take 210 of these 500.
    await documents.transaction((tx) => creditPool(tx, poolId('biuro', orgId), 500_00, owner.email))
    await documents.transaction((tx) => creditPool(tx, poolId('struktura', strukturaId), 800_00, owner.email))
    // Takes whole PLN and turns them into hundredths, the unit the pools use.
    const bonusTo = ({ uid, name }: DemoPerson, pln: number) => ({ uid, name, amount: pln * 100 })
    await documents.transaction((tx) => {
      const reason = { details: 'Najwięcej spotkań w miesiącu', by: manager.email }
      return shareOut(tx, poolId('biuro', orgId), [bonusTo(agent, 120), bonusTo(agent2, 90)], reason)
    })
    await documents.transaction((tx) => {
      const reason = { details: 'Konkurs kwartału', by: director.email }
      return shareOut(tx, poolId('struktura', strukturaId), [bonusTo(agent, 80)], reason)
    })

    // Every contact is offered before the first purchase, because buy and resell look listings up
    // by id.
    for (const sample of [...samples, ...forAgent, forResale, returned, shared]) await offer(office, sample)
    for (const sample of forAgent) await buy(office, agent, sample)
    // There is no decision for this complaint, so it stays open for the owner to settle.
    await complain(office, agent, 'demo-reklamacja')
    await complain(office, agent, 'demo-odrzucona')
    await decide(office, 'demo-odrzucona', false, 'Klientka odebrała nasz telefon i czeka na ofertę.')
    await resell(office, agent2, forResale, 'Konkretny, woli spotkania rano.')
    await resell(office, agent2, returned, 'Szuka też ubezpieczenia łódki.')
    // The second adviser has just put this contact up again under the same id, so the price shown
    // must be the resale price and not the sample's 40. He bought it 149 hours ago, and with an
    // age of 49 the first adviser buys it 48 hours ago.
    await buy(office, agent, { ...returned, price: resalePrice, hoursAgo: 49 })
    // This resale is settled by a split and already has a policy sold by the second adviser.
    // Purchase, sale and second purchase fall 59, 58 and 19 hours ago.
    await resell(office, agent2, shared, 'Porównuje trzy oferty, decyduje w tym miesiącu.', {
      settlementType: 'split',
      sold: { id: newId(), insurer: 'Warta', product: 'Podróż', policyCategory: 'travel', premium: 240 },
    })
    // The price shown for the split is 10, unlike the flat resale above, which uses resalePrice.
    await buy(office, agent, { ...shared, price: 10, hoursAgo: 20 })
    // Must follow the first adviser's purchase, as he is the one complaining; the decision after
    // it upholds the complaint.
    await complain(office, agent, returned.id)
    await decide(office, returned.id, true, 'Numer należy już do kogoś innego.')
  },
} satisfies DemoStep

function giveOwnMoney({ documents, people }: DemoOffice, { uid }: DemoPerson, pln: number) {
  // The literal types kept by as const let purse and kind fit what book expects. The owner stands
  // as the one who paid the money in.
  const credit = {
    purse: 'wlasne',
    kind: 'doladowanie',
    details: 'Doładowanie portfela',
    by: people.owner.email,
  } as const
  return documents.transaction((tx) => book(tx, uid, { ...credit, amount: pln * 100 }))
}

/**
 * An hour is a 24th of a day, so 0.5 gives 30 minutes before now.
 */
const hoursBefore = ({ clock }: DemoOffice, hours: number) => new Date(clock.now.getTime() - (hours * msPerDay) / 24)

/**
 * Id and age are taken out, so they do not end up among the listing's details. The e-mail is left
 * empty, and the town serves as the address.
 */
function offer(office: DemoOffice, { id, name, price, hoursAgo, ...details }: Sample): Promise<void> {
  const phone = `+48 ${office.random.between(700_000_000, 789_999_999)}`
  const contact = { name, phone, email: '', address: details.location ?? '' }
  return office.documents.set(
    listingPath(id),
    stockListing({ ...details, price, contact }, hoursBefore(office, hoursAgo)),
  )
}

/** An hour after it was offered. Who bought a contact rings him himself, not through the secretariat. */
async function buy(office: DemoOffice, { uid, email }: DemoPerson, { id, price, hoursAgo }: Sample): Promise<void> {
  // The shown price is the one the buyer agreed to, so callers must pass the price now on the
  // listing, which after a resale is not the sample's own.
  const order = { listingId: id, shownPrice: price, buyer: { uid, email, orgId: office.orgId } }
  // An age of 30 hours puts the purchase 29 hours ago. A sample younger than an hour would be
  // bought in the future, so demo-zycie with its 0.5 must not be passed here.
  await office.documents.transaction((tx) => buyListing(tx, order, hoursBefore(office, hoursAgo - 1)))
  // Runs after the transaction, because it changes the lead that belongs to the bought contact.
  await office.documents.update(leadPath(marketLeadId(id)), { secretariatMode: 'private' })
}

/**
 * Used both for the terms of a resale and for the purchase that follows it, so the two cannot
 * drift apart.
 */
const resalePrice = 45

async function resell(
  office: DemoOffice,
  seller: DemoPerson,
  sample: Sample,
  marketNote: string,
  { settlementType = 'flat', sold }: { settlementType?: SettlementType; sold?: Policy } = {},
): Promise<void> {
  const { documents } = office
  // The seller must own the contact before listing it, so a resale starts with his own purchase.
  await buy(office, seller, sample)
  const terms = { settlementType, price: resalePrice, splitPercent: 20, marketNote }
  const leadId = marketLeadId(sample.id)
  // Sold one hour after the purchase: bought at hoursAgo - 1, sold at hoursAgo - 2. It is written
  // before the lead is listed, so the lead already carries the policy and the sold status when
  // listLead runs. The same soldAt goes on the lead and on the policy, and the policies array is
  // replaced by this single one.
  if (sold) {
    const soldAt = nowIso(hoursBefore(office, sample.hoursAgo - 2))
    await documents.update(leadPath(leadId), { status: statusSprzedana, soldAt, policies: [{ ...sold, soldAt }] })
  }
  await documents.transaction((tx) => listLead(tx, documents, { leadId, seller, terms }))
}

function decide(
  { documents, people }: DemoOffice,
  listingId: string,
  isUpheld: boolean,
  reasons: string,
): Promise<void> {
  // The owner decides in each case; isUpheld chooses whether the buyer wins.
  return documents.transaction((tx) => decideComplaint(tx, { listingId, isUpheld, reasons, by: people.owner.email }))
}

function complain({ documents }: DemoOffice, buyer: DemoPerson, listingId: string): Promise<void> {
  // Reason and note are the same for each complaint, so the cases differ by listing and by the
  // decision.
  const complaint = { listingId, buyer, reason: 'deaf', note: 'Dzwoniłam sześć razy o różnych porach.' }
  return documents.transaction((tx) => fileComplaint(tx, complaint))
}
