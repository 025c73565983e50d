/*
 * Runs the exchange of leads from end to end: buying, selling on, complaints, payouts and the
 * bonus pools behind them. Calls go through the server functions, and the results are read from
 * replies, stored records and wallets. The servers and the main people live through the whole run,
 * so their money and records carry over from test to test; tests therefore compare with a balance
 * read beforehand or add people of their own. The last test adds up the ledger behind all wallets
 * and pools, so what earlier tests left there is checked as well.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { type Data, removeField, ServerTime, where } from '@/core/database/documents'
import { callLine } from '@/core/leads/callList'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { marketCategories, marketLeadId, marketOfficeId } from '@/core/leads/marketLeads'
import {
  auditLogsCollection,
  claimsCollection,
  consentsCollection,
  dataPath,
  globalCalendarCollection,
  hardDeadlinesCollection,
  leadPath,
  mailQueueCollection,
  messagesCollection,
  marketComplaintsCollection,
  needsAnalysesCollection,
  officeInboundCollection,
  officeTasksCollection,
  organizationPath,
  userPath,
} from '@/core/database/paths'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import type { ComplaintRecord, SoldContact } from '@/core/records/exchange'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { msPerDay } from '@/core/time/days'
import { type MarketPurchase, purchasesCollection } from '../../exchange/marketRecords'
import bonusesOfLeaver from '../../jobs/bonusesOfLeaver'
import exchangePayout from '../../jobs/exchangePayout'
import { jobQueueCollection, type QueuedWork } from '../../jobs/frame/enqueue'
import { creditPool, poolId, readPool, shareOut, takeBack } from '../../money/pools'
import { bonusFrom, type LedgerEntry, ledgerCollection, readWallet, type StoredWallet } from '../../money/wallets'
import { addStock, giveMoney, stockContact } from '../../testing/marketStock'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'

let server: TestServer
/**
 * Works on the first one's database, to show that two servers can't sell or pay out the same thing
 * twice.
 */
let second: TestServer
let owner: TestPerson
let seller: TestPerson
let buyer: TestPerson
let manager: TestPerson
/**
 * Numbers contacts and people across all tests and is not reset, so a new name can't meet an old
 * one in the shared database.
 */
let count = 0

beforeAll(async () => {
  server = await startTestServer()
  second = await startTestServer({ settings: { DATABASE_URL: server.databaseUrl } })
  owner = await server.addPerson('owner')
  seller = await server.addPerson('seller')
  buyer = await server.addPerson('buyer', { orgId: 'inne' })
  manager = await server.addPerson('manager', { role: 'Manager Zespołu' })
  await server.documents.set(organizationPath('biuro'), { name: 'Biuro' })
  for (const person of [seller, buyer]) await giveMoney(server.documents, person, 1000)
})
afterAll(async () => {
  await second.close()
  await server.close()
})

/**
 * In PLN, own money and bonus together; the wallet counts in hundredths, so 9500 and 500 give 100.
 */
const balanceOf = async ({ uid }: TestPerson) => {
  const { wlasne, premia } = await readWallet(server.documents, uid)
  return (wlasne + premia) / 100
}
/**
 * Reads with the server's own rights, so it also finds leads that the rules would hide from a
 * person. It takes the listing's id, not the lead's.
 */
const storedLead = (id: string) => server.documents.find<LeadFields>(leadPath(marketLeadId(id)))
/**
 * `cena` is the price the buyer was shown. It has to match the current one, or the purchase is
 * refused.
 */
const buy = (person: TestPerson, leadId: string, cena = 50, at = server) =>
  at.call(person, 'gieldaKup', { leadId, cena })
const terms = { settlementType: 'flat', price: 60, splitPercent: 20, marketNote: 'Konkretna klientka' }
const list = (person: TestPerson, id: string, more: object = {}) =>
  server.call(person, 'gieldaWystaw', { akcja: 'wystaw', leadId: marketLeadId(id), ...terms, ...more })
const withdraw = (person: TestPerson, id: string) =>
  server.call(person, 'gieldaWystaw', { akcja: 'wycofaj', leadId: marketLeadId(id) })
const complain = (person: TestPerson, leadId: string) =>
  server.call(person, 'gieldaReklamacja', { leadId, powod: 'deaf', notatka: 'Nie odbiera' })
const decide = (id: string, uznana: boolean) =>
  server.call(owner, 'gieldaOperator', {
    akcja: 'reklamacja',
    leadId: marketLeadId(id),
    uznana,
    uzasadnienie: 'Sprawdzone',
  })

/**
 * The offers as this person is shown them, which differ by who asks: the owner is told the seller,
 * a buyer is not.
 */
async function onSale(person: TestPerson): Promise<Data[]> {
  const headers = { authorization: `Bearer ${person.token}` }
  return (await (await fetch(`${server.url}/fn/gieldaLeady`, { headers })).json()).leady
}

/** A contact of the exchange that this person has bought for 50 PLN. */
async function bought(person: TestPerson): Promise<string> {
  const id = `lead${++count}`
  await addStock(server.documents, id)
  expect((await buy(person, id)).status).toBe(200)
  return id
}

// Even numbers buy through one server, odd ones through the other. The winner goes from 100 to 50
// PLN, and the nineteen who get 409 keep their 100, so a lost race must not leave a charge behind.
test('twenty buyers at once, through two servers: one gets the lead and pays, the others pay nothing', async () => {
  await addStock(server.documents, 'race', { childAge: '4 lata', notes: 'Dzwonić przed 15:00' })
  const people = await Promise.all(Array.from({ length: 20 }, (_, n) => server.addPerson(`racer${n}`)))
  await Promise.all(people.map((person) => giveMoney(server.documents, person, 100)))
  const answers = await Promise.all(people.map((person, n) => buy(person, 'race', 50, n % 2 ? second : server)))

  const winner = answers.findIndex(({ status }) => status === 200)
  expect(answers.map(({ status }) => status).toSorted()).toEqual([200, ...Array(19).fill(409)])
  expect(await Promise.all(people.map(balanceOf))).toEqual(people.map((_, n) => (n === winner ? 50 : 100)))
  expect(await storedLead('race')).toMatchObject({
    ...{ agentUid: people[winner].uid, name: stockContact.name },
    marketListing: { childAge: '4 lata', notes: 'Dzwonić przed 15:00', basePrice: 50 },
  })

  // The winner pressing again, through both servers at once, is refused like a stranger and not
  // charged a second time.
  const again = await Promise.all([buy(people[winner], 'race'), buy(people[winner], 'race', 50, second)])
  expect(again.map(({ status }) => status)).toEqual([409, 409])
  expect(await balanceOf(people[winner])).toBe(50)
})

test('nobody learns who a client is before buying, and nobody pays another price than he was shown', async () => {
  await addStock(server.documents, 'hidden')
  const known = JSON.stringify(await onSale(buyer))
  expect(known).toContain('hidden')
  // Searched for in the whole reply as text, so a leak is found in whatever field it hides.
  for (const secret of ['Kowalska', '601', 'anna.kowalska', 'Lipowa']) expect(known).not.toContain(secret)
  const documents = await server.documentsOf(buyer)
  // The list is not the one way to a listing: reading its record directly has to be refused as
  // well.
  await expect(documents.find(['market_listings', 'hidden'])).rejects.toMatchObject({ code: 'permission-denied' })

  const before = await balanceOf(buyer)
  // 40 is offered where the price is 50. The refusal names the real price, and no money moves.
  expect((await buy(buyer, 'hidden', 40)).answer.error).toContain('50 PLN')
  expect(await balanceOf(buyer)).toBe(before)
})

test('a number that is on sale or was sold goes on sale again only when the owner says so', async () => {
  const contact = { name: 'Jan Lis', phone: '722 100 200' }
  const [category] = marketCategories
  const offer = async (more: object = {}) =>
    (await server.call(owner, 'gieldaOperator', { akcja: 'oferta', contact, price: 50, category, region: '', ...more }))
      .answer
  const { id } = await offer()
  // The same number written another way, with the country code and without spaces, has to be
  // recognised.
  const other = { contact: { ...contact, phone: '+48722100200' } }
  expect(await offer(other)).toMatchObject({ znany: true })
  await buy(buyer, id as string)
  expect(await offer(other)).toMatchObject({ znany: true })
  expect(await offer({ ...other, ponownie: true })).toMatchObject({ id: expect.any(String) })
})

describe('a bought lead on sale again', () => {
  // Listing costs 10 PLN, and taking the lead back doesn't return them: the balance ends 10 below
  // what it was after the purchase. The price goes from 60 back to the 50 that was paid, and the
  // fields of the listing are gone from the lead.
  test('comes back with the terms of its purchase, and its agent pays the fee each time', async () => {
    const id = await bought(seller)
    const before = await balanceOf(seller)
    expect((await list(seller, id)).status).toBe(200)
    expect(await storedLead(id)).toMatchObject({ orgId: marketOfficeId, price: 60, originalOwnerId: seller.uid })
    expect(await onSale(seller)).toContainEqual(expect.objectContaining({ id, basePrice: 60, agentUid: seller.uid }))
    expect((await list(seller, id)).status).toBe(409)

    expect((await withdraw(seller, id)).status).toBe(200)
    const back = await storedLead(id)
    expect(back).toMatchObject({ orgId: 'biuro', price: 50, status: 'W obsłudze' })
    expect([back?.originalOwnerId, back?.marketType, back?.beforeListing]).toEqual([undefined, undefined, undefined])
    expect(await balanceOf(seller)).toBe(before - 10)
    // A buyer who still has the old offer on his screen comes too late.
    expect((await buy(buyer, id, 60)).status).toBe(409)
  })

  // Each row gives the client's state before listing, the status expected afterwards and, in the
  // last two, a status the agent sets himself. Setting one ends the listing just as withdrawing
  // does. A client with a sold policy stays a buyer even if the agent chose "Kontakt"; one without
  // goes to the chosen status, or to "W obsłudze" when withdrawn.
  test.each([
    ['a buyer', {}, 'Polisa sprzedana'],
    ['a buyer listed before that was noted', { beforeListing: { orgId: 'biuro' } }, 'Polisa sprzedana'],
    ['not one', { status: 'Kontakt', soldAt: '', policies: [] }, 'W obsłudze'],
    ['a buyer whom his agent has reached', {}, 'Polisa sprzedana', 'Kontakt'],
    ['not one, whom his agent has reached', { status: 'Nowy', soldAt: '', policies: [] }, 'Kontakt', 'Kontakt'],
  ])('is again what he was: %s', async (_what, more, status, chosen = '') => {
    const id = await bought(seller)
    const path = leadPath(marketLeadId(id))
    // Kept apart from the client's own fields because it can be put in only once the lead is
    // listed.
    const { beforeListing, ...client } = more as LeadFields
    const policies = [{ id: 'p', premium: '1200', soldAt: '2026-01-05', soldBy: seller.uid }]
    await server.documents.update(path, { status: 'Polisa sprzedana', soldAt: '2026-01-05', policies, ...client })
    expect((await list(seller, id)).status).toBe(200)
    // Overwrites what the listing noted with a record that has the office but no status, so the
    // status must be found from the sold policy.
    if (beforeListing) await server.documents.update(path, { beforeListing })
    if (chosen) await (await server.documentsOf(seller)).update(path, { status: chosen })
    else expect((await withdraw(seller, id)).status).toBe(200)
    expect(await storedLead(id)).toMatchObject({ status, orgId: 'biuro' })
  })

  // While the owner takes the lead off, the seller belongs to another office. The lead must still
  // return to "biuro", from where it was listed, and not follow its agent.
  test('is taken off by the owner, who sees whose it is; its card, its agent and the journal tell of it', async () => {
    const id = await bought(seller)
    await list(seller, id)
    expect(await onSale(owner)).toContainEqual(expect.objectContaining({ id, seller: 'seller' }))
    expect(JSON.stringify(await onSale(buyer))).not.toContain('"seller"')
    // As of all whom he keeps there, his former office has this client too.
    await server.documents.update(userPath(seller.uid), { orgId: 'inne' })
    expect((await server.call(owner, 'gieldaOperator', { akcja: 'wycofaj', id })).status).toBe(200)
    // Put back because later tests use the same seller and expect him in "biuro".
    await server.documents.update(userPath(seller.uid), { orgId: 'biuro' })
    const { orgId, history } = (await storedLead(id))!
    expect(orgId).toBe('biuro')
    expect(toHistoryArray(history).at(-1)).toMatchObject({ user: owner.email, content: expect.stringMatching(/zdjął/) })
    const notices = [where('recipientEmail', '==', seller.email)]
    // Matching an array also checks its length, so this is the one message the seller has had in
    // the run so far.
    expect(await server.documents.list(dataPath(messagesCollection), notices)).toMatchObject([
      { leadId: marketLeadId(id), text: expect.stringContaining('Poznań') },
    ])
    const entries = await server.documents.list<AuditLogEntry>(
      [auditLogsCollection],
      [where('user', '==', owner.email)],
    )
    expect(entries.map(({ action }) => action)).toContain('OFERTA_GIELDY_ZDJETA')
  })

  // The agent changes the uid, the e-mail or both, with his own rights. Whichever he writes, both
  // must name the colleague afterwards, and the lead must be off sale.
  test.each<[string, (colleague: TestPerson) => object]>([
    ['by e-mail', ({ email }) => ({ agentEmail: email })],
    ['by uid', ({ uid }) => ({ agentUid: uid })],
    ['by both', ({ uid, email }) => ({ agentUid: uid, agentEmail: email })],
  ])('is off it when his agent gives him to a colleague %s, who is then his agent', async (_how, change) => {
    // The counter is raised once, so giver and taker share a number.
    const [agent, colleague] = [await server.addPerson(`giver${++count}`), await server.addPerson(`taker${count}`)]
    await giveMoney(server.documents, agent, 100)
    const id = await bought(agent)
    await list(agent, id)
    await (await server.documentsOf(agent)).update(leadPath(marketLeadId(id)), change(colleague))
    const { uid: agentUid, email: agentEmail } = colleague
    expect(await storedLead(id)).toMatchObject({ agentUid, agentEmail, orgId: 'biuro', status: 'W obsłudze' })
    expect((await buy(buyer, id, 60)).status).toBe(409)
  })

  // The note is open to every buyer, so it must not give the client away. "Kowalskiej" shows that
  // comparing with the exact form of the name would not do, and the number is caught with dashes
  // in it.
  test.each<[string, object, string]>([
    ['a name in the note', { marketNote: 'Pani Kowalska, bardzo miła' }, 'nazwisko'],
    ['a declined name in the note', { marketNote: 'Do pani Kowalskiej dzwonić po 18' }, 'nazwisko'],
    ['a number in the note', { marketNote: 'Tel. 601-234-567' }, 'nazwisko'],
    ['no price', { price: 0 }, ''],
  ])('is refused with %s', async (_what, more, reason) => {
    const id = await bought(seller)
    const { status, answer } = await list(seller, id, more)
    expect(status).toBe(400)
    expect(answer.error).toContain(reason)
  })

  test('only what the exchange sold, and two at a time, counted by the server', async () => {
    // Naming the exchange as its source doesn't make a lead one that the exchange sold; this one
    // has no purchase behind it.
    await server.documents.set(leadPath('GIELDA_own'), {
      agentUid: seller.uid,
      orgId: 'biuro',
      source: 'GIEŁDA KELVO',
    })
    expect((await list(seller, 'own')).answer.kod).toBe('zrodlo')

    const agent = await server.addPerson('busy')
    await giveMoney(server.documents, agent, 400)
    const ids = [await bought(agent), await bought(agent), await bought(agent), await bought(agent)]
    // Four listings start at once, so a limit counted before the others are written would let too
    // many through. Two are refused and pay no fee: 400 - 4 * 50 - 2 * 10 leaves 180 PLN.
    const answers = await Promise.all(ids.map((id) => list(agent, id)))
    // Sorting puts undefined last, so the two that succeeded stand at the end.
    expect(answers.map(({ answer }) => answer.kod).toSorted()).toEqual(['limit', 'limit', undefined, undefined])
    expect(await balanceOf(agent)).toBe(400 - 4 * 50 - 2 * 10)
  })

  test('shows seller and buyer to each other only where they share the commission', async () => {
    const agent = await server.addPerson('sharer')
    await giveMoney(server.documents, agent, 200)
    // Buys, lists and sells one lead, then gives the buyer's name as the seller reads it and the
    // seller's name as the buyer reads it. Both read with their own rights, so this tests what
    // they are shown and not what is stored.
    const told = async (settlementType: string, price: number) => {
      const id = await bought(agent)
      await list(agent, id, { settlementType })
      expect((await buy(buyer, id, price)).status).toBe(200)
      const [ofSeller, ofBuyer] = await Promise.all([agent, buyer].map(server.documentsOf))
      const ofListing = [where('listingId', '==', id), where('sellerUid', '==', agent.uid)]
      const [sale] = await ofSeller.list<SoldContact>([purchasesCollection], ofListing)
      const purchase = await ofBuyer.find<ComplaintRecord>([marketComplaintsCollection, id])
      // The seller may read the record of the purchase, but without the buyer's address, whatever
      // the settlement.
      expect(await ofSeller.find([marketComplaintsCollection, id])).not.toHaveProperty('buyerEmail')
      return [sale.buyerName, purchase?.sellerName]
    }
    // With a shared commission the buyer pays 10 PLN at once instead of the listed 60, and the two
    // have to know each other to settle the rest.
    expect(await told('split', 10)).toEqual(['buyer', 'sharer'])
    expect(await told('flat', 60)).toEqual([undefined, undefined])
  })

  // Follows one client from the seller's office to the buyer's. First the seller's notes, records,
  // mails, tasks and a file are laid out, then the lead is sold, and then each side looks at what
  // it has, forgets the client for itself, and the seller is paid. The steps build on one another,
  // so their order matters.
  test('is bought by another office without anything of the seller', async () => {
    const id = await bought(seller)
    const leadId = marketLeadId(id)
    const { documents } = server
    // The same word is put wherever the seller might have written something, so one search through
    // a reply shows whether any of it went over to the buyer.
    await documents.update(leadPath(leadId), {
      email: `${stockContact.email}, dom@poczta.example`,
      stickyNote: 'Sekret',
      meetings: [{ id: 'm', date: '2099-01-01', user: seller.email, notes: 'Sekret' }],
      documents: [{ id: 'd', name: 'Sekret.pdf', url: '', type: '', uploadedAt: '' }],
      policies: [{ notes: 'Sekret' }],
      aiSummary: 'Sekret',
    })
    const ofSeller = { leadId, orgId: 'biuro', agentUid: seller.uid, agentEmail: seller.email }
    await documents.set([claimsCollection, 'claim'], { ...ofSeller, opis: 'Sekret', terminy: [] })
    await documents.set([needsAnalysesCollection, 'analysis'], { ...ofSeller, uwagi: 'Sekret' })
    await documents.set([consentsCollection, 'consent'], { ...ofSeller, content: 'Sekret' })

    const planned = { agentId: seller.uid, status: 'pending', scheduledAt: new ServerTime(Date.now() + msPerDay) }
    // Two of the mails go to the client: one to the main address, one to a second address that
    // differs from the lead's in its capital. Both must be stopped at the sale, and the one to
    // somebody else must stay.
    await documents.set([mailQueueCollection, 'client'], { ...planned, to: stockContact.email })
    await documents.set([mailQueueCollection, 'home'], { ...planned, to: 'Dom@poczta.example' })
    await documents.set([mailQueueCollection, 'another'], { ...planned, to: 'inna@poczta.example' })

    // Nor does anybody of his office call her any more.
    const ofOffice = { leadId, orgId: 'biuro', bossUid: seller.uid, status: 'open' }
    await documents.set([officeTasksCollection, 'call'], { ...ofOffice, title: 'Sekret', createdBy: seller.email })
    await documents.set([officeInboundCollection, 'caller'], { ...ofOffice, outcome: 'open', createdBy: seller.email })
    await documents.set([hardDeadlinesCollection, 'notice'], { ...ofOffice, ownerUid: seller.uid, status: 'active' })
    const retry = dataPath(globalCalendarCollection, 'retry')
    const notes = `📵 Ponowienie kontaktu\n${callLine(stockContact)}`
    await documents.set(retry, { user: seller.email, orgId: 'biuro', leadIds: [leadId], date: '2099-01-01', notes })

    const asSeller = await server.documentsOf(seller)
    // The ids that the seller finds under his own uid, in the fixed order tasks, inbound calls,
    // hard deadlines. The status is not looked at, so an empty list means that a record is no
    // longer his to read there.
    const openAtSeller = () =>
      Promise.all(
        [officeTasksCollection, officeInboundCollection, hardDeadlinesCollection].map(async (collection) => {
          const whose = collection === hardDeadlinesCollection ? 'ownerUid' : 'bossUid'
          return (await asSeller.list([collection], [where(whose, '==', seller.uid)])).map((record) => record.id)
        }),
      )
    expect(await openAtSeller()).toEqual([['call'], ['caller'], ['notice']])

    const file = `documents/biuro/${leadId}/dowod.pdf`
    await server.files.save(file, Buffer.from('%PDF-1.4'), seller.uid)
    const addressOf = ({ token }: TestPerson) =>
      fetch(`${server.url}/files/stored?${new URLSearchParams({ path: file })}`, {
        headers: { authorization: `Bearer ${token}` },
      })
    // Shows that the address works before the sale; otherwise the buyer's 403 further down would
    // prove nothing.
    expect((await addressOf(seller)).status).toBe(200)

    await list(seller, id)
    // Read after listing, so the fee is already paid and the later payout can be compared with
    // this amount directly.
    const [sellersMoney, buyersMoney] = [await balanceOf(seller), await balanceOf(buyer)]
    expect((await buy(buyer, id, 60)).answer.cena).toBe(60)
    expect(await balanceOf(buyer)).toBe(buyersMoney - 60)

    const asBuyer = await server.documentsOf(buyer)
    const lead = await asBuyer.find<LeadFields>(leadPath(leadId))
    expect(lead).toMatchObject({ name: stockContact.name, orgId: 'inne', originalOwnerId: seller.uid, price: 60 })
    const ofClient = [where('leadId', '==', leadId)]
    const seen = await Promise.all(
      [needsAnalysesCollection, consentsCollection].map((collection) => asBuyer.list([collection], ofClient)),
    )
    expect(JSON.stringify([lead, seen])).not.toContain('Sekret')
    // The export gathers a client's data by another way than the reads above, so it is searched
    // separately.
    const { answer } = await server.call(buyer, 'gdprExportClient', { leadId })
    expect(JSON.stringify(answer)).not.toContain('Sekret')
    expect(await documents.find([claimsCollection, 'claim'])).toMatchObject({ agentUid: seller.uid })
    expect((await addressOf(buyer)).status).toBe(403)
    // Asks for all pending mails in the database, so a test that runs earlier must not leave one
    // of its own.
    const mailsLeft = await documents.list([mailQueueCollection], [where('status', '==', 'pending')])
    expect(mailsLeft.map(({ id: mail }) => mail)).toEqual(['another'])

    // Tasks and calls that would have the office ring the client are off the seller's list, while
    // the hard deadline stays with him.
    expect(await openAtSeller()).toEqual([[], [], ['notice']])
    // The retry in the calendar is removed by queued work and not by the purchase itself, so the
    // queue has to run before the check.
    await server.jobs.workQueue()
    expect(await documents.find(retry)).toBeNull()
    expect(JSON.stringify((await storedLead(id))?.history)).not.toContain(seller.email)

    // Each side forgets him for itself, and the seller's own page still tells of the sale.
    const ownSale = async () =>
      (await asSeller.list<MarketPurchase>([purchasesCollection], [where('sellerUid', '==', seller.uid)])).find(
        ({ listingId }) => listingId === id,
      )!
    // At a flat price the seller isn't told who bought, not even by uid.
    const { id: saleId, buyerUid } = await ownSale()
    expect(buyerUid).toBeUndefined()
    expect((await server.call(buyer, 'gdprForgetClient', { leadId })).status).toBe(200)
    // The buyer's forgetting must not cost the seller his money: 4800 hundredths, so 48 of the 60
    // PLN, are still owed.
    expect(await ownSale()).toMatchObject({ owed: 4800, buyerForgotAt: expect.any(String) })
    expect(await documents.find([claimsCollection, 'claim'])).toBeTruthy()
    // The buyer can't erase the seller's side of the sale, nor can he see what a team has sold;
    // both are for the manager.
    expect((await server.call(buyer, 'gdprForgetClient', { saleId })).status).toBe(403)
    expect((await server.call(buyer, 'soldByTeam')).status).toBe(403)
    const { sold } = (await server.call(manager, 'soldByTeam')).answer
    expect(sold).toContainEqual(expect.objectContaining({ id: saleId, seller: 'seller', name: '' }))
    expect((await server.call(manager, 'gdprForgetClient', { saleId })).status).toBe(200)
    expect(JSON.stringify((await server.call(manager, 'soldByTeam')).answer)).not.toContain(saleId)
    // After the sale the seller's records hang on the lead's id with his uid behind it. That keeps
    // them apart from the buyer's, and the manager's request has to clear exactly these.
    const left = [claimsCollection, needsAnalysesCollection, consentsCollection].map((collection) =>
      documents.list([collection], [where('leadId', '==', `${leadId}_${seller.uid}`)]),
    )
    expect((await Promise.all(left)).flat()).toEqual([])
    expect(await server.files.find(file)).toBeNull()
    expect(await ownSale()).toMatchObject({ sellerForgotAt: expect.any(String) })

    // Six days after the sale nothing is paid yet. After eight days the 48 PLN arrive, and the
    // second run, through the other server's database connection, must not pay them again.
    await exchangePayout.run?.({ ...server, now: new Date(Date.now() + 6 * msPerDay) })
    expect(await balanceOf(seller)).toBe(sellersMoney)
    for (const at of [server, second]) {
      await exchangePayout.run?.({ ...server, documents: at.documents, now: new Date(Date.now() + 8 * msPerDay) })
    }
    expect(await balanceOf(seller)).toBe(sellersMoney + 48)
  })

  // Each row is a way for a client to leave his agent's hands, or come back into them, without
  // being withdrawn. The offer must vanish and a purchase fail in every case, or somebody would
  // pay for a client who is no longer for sale.
  test.each<[string, (leadId: string, agent: TestPerson) => Promise<unknown>]>([
    ['trashed', async (id, agent) => (await server.documentsOf(agent)).update(leadPath(id), { deleted: true })],
    [
      'worked on again',
      async (id, agent) => (await server.documentsOf(agent)).update(leadPath(id), { status: 'Kontakt' }),
    ],
    ['forgotten', (leadId, agent) => server.call(agent, 'gdprForgetClient', { leadId })],
    ['left by his agent', (_id, agent) => server.documents.delete(userPath(agent.uid))],
  ])('leaves the exchange when the client is %s', async (_what, act) => {
    const agent = await server.addPerson(`leaver${++count}`)
    await giveMoney(server.documents, agent, 100)
    const id = await bought(agent)
    await list(agent, id)
    await act(marketLeadId(id), agent)
    // The quotes keep "lead1" from being found inside "lead12".
    expect(JSON.stringify(await onSale(buyer))).not.toContain(`"${id}"`)
    expect((await buy(buyer, id, 60)).status).toBe(409)
    // A forgotten client has no lead left, which the default lets pass; a lead that still exists
    // must be back in its office.
    expect((await storedLead(id))?.orgId ?? 'biuro').toBe('biuro')
  })

  // The sale belongs to the office where it was made, not to wherever the seller is now. In the
  // first row he moves to the very office of the `other` manager, who still must neither see the
  // sale nor forget the client.
  test.each<[string, (path: readonly string[]) => Promise<unknown>]>([
    ['gone to another office', (path) => server.documents.update(path, { orgId: 'inne' })],
    ['deleted his account', (path) => server.documents.delete(path)],
  ])(
    'is forgotten by the manager of the office where he was sold, also once his seller has %s',
    async (_what, leave) => {
      const agent = await server.addPerson(`gone${++count}`)
      const other = await server.addPerson(`other${count}`, { orgId: 'inne', role: 'Manager Zespołu' })
      for (const person of [agent, buyer]) await giveMoney(server.documents, person, 100)
      const id = await bought(agent)
      await list(agent, id)
      expect((await buy(buyer, id, 60)).status).toBe(200)
      const claim = [claimsCollection, `claim${count}`]
      // Written under the id that a seller's records carry after a sale, so that the manager's
      // request has something to delete.
      await server.documents.set(claim, {
        leadId: `${marketLeadId(id)}_${agent.uid}`,
        agentUid: agent.uid,
        orgId: 'biuro',
      })
      await leave(userPath(agent.uid))

      const soldTo = async (person: TestPerson) =>
        ((await server.call(person, 'soldByTeam')).answer.sold as { id: string; at: string }[]).map((sale) => sale.id)
      const [{ id: saleId }] = await server.documents.list<MarketPurchase>(
        [purchasesCollection],
        [where('sellerUid', '==', agent.uid)],
      )
      expect(await soldTo(other)).not.toContain(saleId)
      expect((await server.call(other, 'gdprForgetClient', { saleId })).status).toBe(403)
      expect(await soldTo(manager)).toContain(saleId)
      expect((await server.call(manager, 'gdprForgetClient', { saleId })).status).toBe(200)
      expect(await server.documents.find(claim)).toBeNull()
    },
  )
})

describe('a complaint', () => {
  // Writes with the person's own rights, as the app would for him, so the rules for agents apply
  // to the change.
  const asAgent = async (person: TestPerson, id: string, changes: object) =>
    (await server.documentsOf(person)).update(leadPath(marketLeadId(id)), changes)
  const forget = (person: TestPerson, id: string) =>
    server.call(person, 'gdprForgetClient', { leadId: marketLeadId(id) })
  // Gives the record as this person is shown it; buyer and seller of the same lead get different
  // fields.
  const purchaseOf = async (person: TestPerson, id: string) =>
    (await server.documentsOf(person)).find<ComplaintRecord>([marketComplaintsCollection, id])

  // The second value is what the buyer does between complaint and decision, the third what a
  // rejected complaint must leave behind. If he did nothing, "Umówiony" from before the complaint
  // returns; if he set "Brak kont." meanwhile, that stays. A forgotten client must not be brought
  // back, hence null.
  test.each<[string, (id: string) => Promise<unknown>, LeadFields | null]>([
    ['done nothing', async () => {}, { status: 'Umówiony', isSystemHidden: false }],
    [
      'worked on him again',
      (id) => asAgent(buyer, id, { status: 'Brak kont.' }),
      { status: 'Brak kont.', isSystemHidden: false },
    ],
    ['had him forgotten', (id) => forget(buyer, id), null],
  ])('is decided where the buyer has meanwhile %s', async (_what, act, unlocked) => {
    const before = await balanceOf(buyer)
    const [upheld, rejected] = [await bought(buyer), await bought(buyer)]
    for (const id of [upheld, rejected]) {
      await asAgent(buyer, id, { status: 'Umówiony' })
      expect((await complain(buyer, id)).status).toBe(200)
      expect(await storedLead(id)).toMatchObject({ status: 'reklamacja', isSystemHidden: true })
      await act(id)
      expect((await complain(buyer, id)).status).toBe(409)
      // The owner's decision arrives twice at once. One counts and the other gets 409, or an
      // upheld complaint could be refunded twice.
      const answers = await Promise.all([decide(id, id === upheld), decide(id, id === upheld)])
      expect(answers.map(({ status }) => status).toSorted()).toEqual([200, 409])
    }
    // Two leads cost 100 PLN and one complaint was upheld, so 50 came back.
    expect(await balanceOf(buyer)).toBe(before - 50)
    expect(await purchaseOf(buyer, upheld)).toMatchObject({ status: 'UZNANA', decision: 'Sprawdzone' })
    expect(await purchaseOf(buyer, rejected)).toMatchObject({ status: 'ODRZUCONA', decision: 'Sprawdzone' })
    if (!unlocked) return expect(await storedLead(upheld)).toBeNull()
    expect(await storedLead(rejected)).toMatchObject(unlocked)
    // A refunded lead is archived and hidden, and the buyer can't sell on what he got his money
    // back for.
    expect(await storedLead(upheld)).toMatchObject({ status: 'archiwum', isSystemHidden: true })
    expect((await list(buyer, upheld)).status).toBe(409)
  })

  // The lead is gone by then, so complaint and refund must work from the record of the purchase
  // alone, and that no longer holds the client's name. The 50 PLN come back in full.
  test('about a client who was forgotten before still gets the money back, and names him nowhere', async () => {
    const before = await balanceOf(buyer)
    const id = await bought(buyer)
    await forget(buyer, id)
    expect(JSON.stringify(await purchaseOf(buyer, id))).not.toContain(stockContact.name)
    expect((await complain(buyer, id)).status).toBe(200)
    expect((await decide(id, true)).status).toBe(200)
    expect(await balanceOf(buyer)).toBe(before)
  })

  // A sold policy shows that the contact was good. Putting the client in the bin doesn't change
  // that; a policy marked as given up does.
  test('is no longer taken once the client was sold a policy, unless he has given it up', async () => {
    const id = await bought(buyer)
    const sold = { insurer: 'Warta', premium: 900, soldAt: new Date().toISOString(), soldBy: buyer.uid }
    const lead = leadPath(marketLeadId(id))
    await server.documents.update(lead, { status: 'Polisa sprzedana', policies: [sold] })
    expect((await complain(buyer, id)).status).toBe(409)
    await asAgent(buyer, id, { deleted: true })
    expect((await complain(buyer, id)).status).toBe(409)
    expect(await storedLead(id)).toMatchObject({ status: 'Polisa sprzedana' })
    await server.documents.update(lead, { policies: [{ ...sold, policyStatus: 'resignation' }] })
    expect((await complain(buyer, id)).status).toBe(200)
  })

  // The right to complain stays with whoever paid: the colleague who now has the client gets 403,
  // the buyer doesn't lose it.
  test('comes from the buyer alone, whoever has the client now, in time, and alarms the owner', async () => {
    const id = await bought(buyer)
    const colleague = await server.addPerson('colleague', { orgId: 'inne' })
    await server.documents.update(leadPath(marketLeadId(id)), { agentUid: colleague.uid, agentEmail: colleague.email })
    expect((await complain(colleague, id)).status).toBe(403)
    // 339 hours are 14 days and 3 hours, past the time for complaints. Setting the purchase to now
    // shows that the refusal came from the date and from nothing else.
    const bought14DaysAgo = new Date(Date.now() - 339 * 3_600_000).toISOString()
    await server.documents.update([marketComplaintsCollection, id], { purchasedAt: bought14DaysAgo })
    expect((await complain(buyer, id)).status).toBe(409)
    await server.documents.update([marketComplaintsCollection, id], { purchasedAt: new Date().toISOString() })
    expect((await complain(buyer, id)).status).toBe(200)
    expect(JSON.stringify(await server.outbox())).toContain(marketLeadId(id))
  })

  test('holds back what the seller would get; he learns how it ended, and nothing else', async () => {
    const id = await bought(seller)
    expect((await list(seller, id)).answer).toMatchObject({ ok: true })
    // While he offers the lead for sale himself, he can't complain about it too.
    expect((await complain(seller, id)).status).toBe(409)
    expect((await buy(buyer, id, 60)).answer).toMatchObject({ ok: true })
    await complain(buyer, id)
    const before = await balanceOf(seller)
    // Eight days would be enough for the payout, as the test of a sale without a complaint shows,
    // so it is the open complaint that holds the money back.
    await exchangePayout.run?.({ ...server, now: new Date(Date.now() + 8 * msPerDay) })
    expect(await balanceOf(seller)).toBe(before)
    await decide(id, true)
    // An exact comparison: a reason, a note or the buyer's name in the seller's view would make it
    // fail, where a looser match would let it pass.
    expect(await purchaseOf(seller, id)).toEqual({
      ...{ id, leadId: marketLeadId(id), sellerUid: seller.uid, purchasedAt: expect.any(String) },
      ...{ status: 'UZNANA', sellerGetsNothing: true },
    })
  })

  // Both purchases are rewritten in the older shape, without price or seller. `filed` has the
  // complaint in its record, `unfiled` only on the lead. Both must read as "REKLAMACJA" with the
  // price of 50 filled in, and be open to a decision.
  test('of an older installation goes on, also one that only the card held', async () => {
    const [filed, unfiled] = [await bought(buyer), await bought(buyer)]
    for (const id of [filed, unfiled]) {
      const { documents } = server
      const { leadId, purchaseId, buyerUid, buyerEmail, purchasedAt } = (await purchaseOf(buyer, id))!
      const status = id === filed ? 'REKLAMACJA' : 'KUPIONY'
      const older = { status, leadId, purchaseId, buyerUid, buyerEmail, purchasedAt, complaintReason: '' }
      await documents.update(leadPath(leadId), { status: 'reklamacja', complaintReason: 'deaf' })
      await documents.set([marketComplaintsCollection, id], older)
      expect(await purchaseOf(buyer, id)).toMatchObject({ status: 'REKLAMACJA', price: 50, sellerUid: '' })
      expect((await decide(id, true)).status).toBe(200)
    }
  })
})

describe('the bonus pool', () => {
  const pool = { poziom: 'biuro', id: 'biuro' }
  // The pool's level and id go with every request; `more` comes last and can replace them.
  const ask = (person: TestPerson, akcja: string, more: object = {}) =>
    server.call(person, 'rozliczenia', { akcja, ...pool, ...more })
  const state = async () => (await ask(manager, 'stanPuli')).answer as { saldo: number; osoby: { premia: number }[] }

  // Follows one pool through its life, with the amounts building on each other. The owner's credit
  // is given in hundredths, so 10_000 are 100 PLN, while the manager's shares are in PLN.
  test('is shared out by the manager, spent first, and taken back as far as it is not spent', async () => {
    expect(
      (await server.call(owner, 'rozliczenia', { akcja: 'doladuj', cel: 'biuro', id: 'biuro', kwota: 10_000 })).status,
    ).toBe(200)
    const agent = await server.addPerson('rewarded')
    const blocked = await server.addPerson('blockedOne', { isBlocked: true })
    const share = (uid: string, kwota: number) =>
      ask(manager, 'rozdziel', { opis: 'Za wyniki', przydzialy: [{ uid, kwota }] })
    // Refused for a person of another office, for a blocked one, and for 0.01 PLN more than the
    // pool holds. None of them may change the balance, which the sum after the first real share
    // confirms: 100 - 80.5 = 19.5.
    expect((await share(buyer.uid, 10)).status).toBe(409)
    expect((await share(blocked.uid, 10)).status).toBe(409)
    expect((await share(agent.uid, 100.01)).status).toBe(409)
    expect((await ask(seller, 'stanPuli')).status).toBe(403)
    expect((await share(agent.uid, 80.5)).status).toBe(200)
    expect((await state()).saldo).toBe(19.5)

    // The agent has no money but the bonus, so the 50 PLN come out of it and 30.5 are left.
    await bought(agent)
    const { answer } = await ask(manager, 'dziennikPuli')
    const entries = answer.wpisy as { id: string; typ: string; kwota: number }[]
    // Newest first. A purchase paid with bonus money shows in the journal of the pool it came
    // from.
    expect(entries.map(({ typ, kwota }) => [typ, kwota])).toEqual([
      ['zakup_z_premii', 50],
      ['rozdzial', 80.5],
      ['doladowanie', 100],
    ])
    expect((await server.call(seller, 'rozliczenia', { akcja: 'cofnij', wpisId: entries[1].id })).status).toBe(403)
    const back = () => server.call(manager, 'rozliczenia', { akcja: 'cofnij', wpisId: entries[1].id })
    // Only the unspent part returns: 80.5 - 50 = 30.5, which brings the pool to 19.5 + 30.5 = 50.
    // With nothing left to take, the second try is refused.
    expect((await back()).answer.cofnieto).toBe(30.5)
    expect((await back()).status).toBe(409)
    expect((await state()).saldo).toBe(50)

    // Pressed again because the answer was lost.
    const order = { zlecenie: 'z1', opis: 'Za wyniki', przydzialy: [{ uid: agent.uid, kwota: 20 }] }
    // Both requests carry the same `zlecenie`, so both are answered with 200 but the 20 PLN are
    // shared out once. The credit below, sent twice as "z2", also counts once.
    const answers = await Promise.all([ask(manager, 'rozdziel', order), ask(manager, 'rozdziel', order)])
    expect(answers.map(({ status }) => status)).toEqual([200, 200])
    const credit = { akcja: 'doladuj', cel: 'biuro', id: 'biuro', kwota: 1000, zlecenie: 'z2' }
    for (let n = 0; n < 2; n++) expect((await server.call(owner, 'rozliczenia', credit)).status).toBe(200)
    // 50 - 20 + 10 = 40, where the credit of 1000 hundredths is 10 PLN. Had either order been
    // counted twice, this would be 20 or 50.
    expect((await state()).saldo).toBe(40)
    const balance = (person: TestPerson) => ask(person, 'saldo', { cel: 'biuro' })
    expect([(await balance(owner)).answer.saldo, (await balance(manager)).status]).toEqual([4000, 403])

    const today = new Date().toISOString().slice(0, 10)
    const csv = (await ask(manager, 'eksportPremii', { od: today, do: today })).answer.csv as string
    expect(csv.split('\r\n')).toHaveLength(4)
  })
})

describe('bonus money of two pools', () => {
  const [office, structure] = [poolId('biuro', 'biuro'), poolId('struktura', 'polnoc')]
  const by = 'test'
  // Calls the pool's code directly, with no server function between. Rounding is needed because
  // 0.29 * 100 gives 28.999999999999996, and the ledger counts whole hundredths.
  const give = (pool: string, { uid }: TestPerson, pln: number) =>
    server.documents.transaction((tx) =>
      shareOut(tx, pool, [{ uid, name: uid, amount: Math.round(pln * 100) }], { details: 'Premia', by }),
    )
  const givenBy = (pool: string) =>
    server.documents.list<LedgerEntry>(
      [ledgerCollection],
      [where('owner', '==', pool), where('kind', '==', 'rozdzial')],
    )
  // Takes back the pool's latest share, whoever received it, as far as it is unspent. Gives the
  // hundredths that returned, or 0 when the pool has shared out nothing yet.
  const takeNewestBack = async (pool: string) => {
    const newest = (await givenBy(pool)).toSorted((a, b) => b.at.localeCompare(a.at))[0]
    return newest ? server.documents.transaction((tx) => takeBack(tx, newest.id, by)) : 0
  }
  // Pairs of pool and PLN in the order in which they will be spent, the oldest first.
  const sharesOf = async ({ uid }: TestPerson) =>
    (await readWallet(server.documents, uid)).bonuses.map(({ pool, amount }) => [pool, amount / 100])

  beforeAll(async () => {
    for (const pool of [office, structure]) await server.documents.transaction((tx) => creditPool(tx, pool, 50_000, by))
  })

  // The first purchase takes 50 of the office's 70. The second takes the remaining 20 and 30 from
  // the structure, whose 50 shrink to 20. So the office has nothing to take back until the refund
  // of the second purchase returns its 20.
  test('is spent from the oldest, and each pool takes back and gets refunded only its own', async () => {
    const agent = await server.addPerson('twice')
    await give(office, agent, 70)
    await give(structure, agent, 50)
    const [first, second] = [await bought(agent), await bought(agent)]
    expect(await sharesOf(agent)).toEqual([[structure, 20]])
    expect(await takeNewestBack(office)).toBe(0)
    await complain(agent, second)
    await decide(second, true)
    // The refund puts back what each pool had paid, ahead of what is left, so that older money is
    // again spent first.
    expect(await sharesOf(agent)).toEqual([
      [office, 20],
      [structure, 30],
      [structure, 20],
    ])
    expect(await takeNewestBack(office)).toBe(2000)
    expect(await sharesOf(agent)).toEqual([
      [structure, 30],
      [structure, 20],
    ])

    // As an older version stored them: what is held came from the newest bonuses.
    await give(office, agent, 10)
    const { wlasne, premia } = await readWallet(server.documents, agent.uid)
    // Writes the wallet without its list of bonuses. The 60 PLN held must then be traced from the
    // newest share backwards: 10 from the office, and 50 from the structure, which appear as one
    // share again.
    await server.documents.set(['wallets', agent.uid], { wlasne, premia, sms: 0, pool: office })
    expect(await sharesOf(agent)).toEqual([
      [structure, 50],
      [office, 10],
    ])
    const { purchaseId } = (await server.documents.find<ComplaintRecord>([marketComplaintsCollection, first]))!
    // Without its noted bonuses, the purchase must still tell on reading that its 50 PLN came from
    // the office, or a refund would go to the wrong pool.
    await server.documents.update([purchasesCollection, purchaseId], { bonuses: removeField() })
    const purchase = await server.documents.find<MarketPurchase>([purchasesCollection, purchaseId])
    expect(purchase?.bonuses).toEqual([{ pool: office, amount: 5000 }])
  })

  test('goes back to them when somebody deletes the account', async () => {
    const agent = await server.addPerson('leaver')
    await give(office, agent, 30)
    await give(structure, agent, 20)
    // In hundredths, unlike the sums given above, so 30 PLN come back as 3000.
    const balances = () =>
      Promise.all([office, structure].map(async (id) => (await readPool(server.documents, id)).balance))
    const [ofOffice, ofStructure] = await balances()
    await server.documents.delete(userPath(agent.uid))
    const isReturn = where('job', '==', 'bonusesOfLeaver')
    // Deleting the account only queues the return of its bonuses, so the test does the queued work
    // by hand before it looks at the pools.
    for (const { payload } of await server.documents.list<QueuedWork>([jobQueueCollection], [isReturn]))
      await bonusesOfLeaver.work?.({ ...server, now: new Date(), payload: payload as { uid: string; email: string } })
    expect(await sharesOf(agent)).toEqual([])
    expect(await balances()).toEqual([ofOffice + 3000, ofStructure + 2000])
  })

  // Four people do random things with six contacts, three acts at a time, and afterwards every
  // stored balance is added up again from the ledger. Acts that make no sense at the moment are
  // simply refused by the server; refusals must leave the books straight as well.
  test('stays in balance: after a random run every wallet and pool is the sum of its ledger', async () => {
    let seed = 7
    // A fixed seed makes the numbers the same in each run, starting with 7 * 48_271 = 337_897. The
    // acts overlap, though, so which of them gets which number can vary, and the checks at the end
    // hold for any order.
    const random = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit
    const people = await Promise.all(Array.from({ length: 4 }, (_, n) => server.addPerson(`trader${n}`)))
    await Promise.all(people.map((person) => giveMoney(server.documents, person, 120)))
    let stock = 0
    const addRandom = async () => {
      const id = `random${stock++}`
      await addStock(server.documents, id, { price: 20 })
      return id
    }
    const ids = await Promise.all(Array.from({ length: 6 }, addRandom))

    let forgotten = 0
    // The one of the four who has the contact now. If none of them does, the first stands in, and
    // the act that follows is a try without the right to it.
    const holderOf = async (id: string) => {
      const agentUid = (await storedLead(id))?.agentUid
      return people.find(({ uid }) => uid === agentUid) ?? people[0]
    }
    // True only when the complaint was upheld, since the contact is then archived and can't be
    // traded any more.
    const dispute = async (person: TestPerson, id: string, isUpheld = random(2) === 0) => {
      await complain(person, id)
      return (await decide(id, isUpheld)).status === 200 && isUpheld
    }
    const buyAt = (price: number) => (person: TestPerson, id: string) => buy(person, id, price)
    const sell = (settlementType: string) => async (_: TestPerson, id: string) =>
      list(await holderOf(id), id, { settlementType })

    // Those that give true have used the contact up: another takes its place.
    const acts: ((person: TestPerson, id: string) => Promise<unknown>)[] = [
      ...[20, 20, 20, 60, 60, 60, 10].map(buyAt),
      ...['flat', 'flat', 'split'].map(sell),
      async (_, id) => withdraw(await holderOf(id), id),
      async (_, id) => dispute(await holderOf(id), id),
      async (_, id) => {
        const holder = await holderOf(id)
        const { status } = await server.call(holder, 'gdprForgetClient', { leadId: marketLeadId(id) })
        if (status !== 200) return false
        forgotten++
        // Half of the time a complaint follows the forgetting, so that refunds without a lead get
        // into the ledger too.
        if (random(2) === 0) await dispute(holder, id)
        return true
      },
      async () => exchangePayout.run?.({ ...server, now: new Date(Date.now() + 8 * msPerDay) }),
      (person) => give(office, person, 1 + random(3000) / 100),
      (person) => give(structure, person, 1 + random(3000) / 100),
      () => takeNewestBack(random(2) ? office : structure),
    ]
    const act = async () => {
      const place = random(ids.length)
      const isUsedUp = await acts[random(acts.length)](people[random(people.length)], ids[place])
      // Replaces the used-up contact in its place, so there are still six to draw from and later
      // rounds don't run dry.
      if (isUsedUp === true) ids[place] = await addRandom()
    }
    for (let round = 0; round < 80; round++) {
      // Together 240 acts. The three of a round may hit the same wallet, pool or contact, which is
      // where a lost update would show.
      await Promise.all([act(), act(), act()])
    }

    const ledger = await server.documents.list<LedgerEntry>([ledgerCollection])
    // Adds the amounts of the entries that match all the given fields; spending is negative there,
    // so the sum is a balance.
    const sumOf = (fields: Partial<LedgerEntry>) =>
      ledger
        .filter((entry) => Object.entries(fields).every(([name, value]) => entry[name as keyof LedgerEntry] === value))
        .reduce((sum, { amount }) => sum + amount, 0)
    // Takes in every wallet in the database, so those from the earlier tests have to agree with
    // the ledger too.
    for (const { id, ...wallet } of await server.documents.list<Required<StoredWallet>>(['wallets'])) {
      for (const purse of ['wlasne', 'premia', 'sms'] as const) {
        expect(wallet[purse]).toBe(sumOf({ owner: id, purse }))
        expect(wallet[purse]).toBeGreaterThanOrEqual(0)
      }
      const profile = await server.documents.find<UserProfile>(userPath(id))
      // The profile carries a copy of the balance in PLN. It must follow the wallet, and people
      // whose account was deleted have none to compare.
      if (profile) expect(profile.marketBalance ?? 0).toBe((wallet.wlasne + wallet.premia) / 100)
      // The bonuses are compared share by share for the four traders alone; the other wallets end
      // here.
      if (!people.some(({ uid }) => uid === id)) continue
      expect(wallet.bonuses.reduce((sum, { amount }) => sum + amount, 0)).toBe(wallet.premia)
      for (const pool of [office, structure]) {
        // The total could be right while money of one pool is booked to the other, so each pool's
        // part is checked by itself.
        expect(bonusFrom(pool, wallet.bonuses)).toBe(sumOf({ owner: id, purse: 'premia', pool }))
      }
    }
    for (const { id, balance } of await server.documents.list<{ balance: number }>(['pools'])) {
      expect(balance).toBe(sumOf({ owner: id, purse: 'pula' }))
      expect(balance).toBeGreaterThanOrEqual(0)
      const [taken, returned] = [{ owner: id }, { pool: id, purse: 'premia' as const }].map((whose) =>
        sumOf({ ...whose, kind: 'cofniecie' }),
      )
      // What a pool took back has to equal what left people's bonuses for it; the signs are
      // opposite because one side gains what the other loses.
      expect(taken).toBe(-returned)
    }
    const ofTraders = ledger.filter(({ owner }) => people.some(({ uid }) => uid === owner))
    const everything = ['zakup', 'zakup_z_premii', 'oplata', 'sprzedaz', 'rozdzial', 'cofniecie', 'zwrot']
    // Guards the test itself: if a kind of entry had not come up in the random run, the sums above
    // would say nothing about it. The checks below ask the same for both pools and for forgotten
    // clients.
    expect(ofTraders.map(({ kind }) => kind)).toEqual(expect.arrayContaining(everything))
    const poolsSpent = ofTraders.filter(({ kind }) => kind === 'zakup_z_premii').map(({ pool }) => pool)
    expect(new Set(poolsSpent)).toEqual(new Set([office, structure]))
    expect(forgotten).toBeGreaterThan(0)
  })
})
