// What was sold to a client who then goes back to the exchange stays in the month of his seller and of her office.
import { afterAll, beforeAll, expect, test } from 'vitest'
import { formerSalesCollection, leadPath, leadsCollection, organizationPath } from '@/core/database/paths'
import { allOf, anyOf, where } from '@/core/database/documents'
import { leadVisibility } from '@/core/leads/leadAccess'
import { isCountedClient, statusSprzedana } from '@/core/leads/leadVocabulary'
import { marketLeadId, soldAtExchange } from '@/core/leads/marketLeads'
import type { FormerSales, Lead, LeadFields } from '@/core/records/lead'
import { localDateKey, nowIso } from '@/core/time/today'
import { getReportStats } from '@/reports/getReportStats'
import { computeMoneySummary } from '@/reports/moneySummary'
import { isSaleOf, withFormerSales } from '@/reports/statistics'
import { obliczWynikiZespolu } from '@/reports/team/teamResults'
import { type MarketPurchase, purchasesCollection } from '@server/exchange/marketRecords'
import { addStock, giveMoney } from '@server/testing/marketStock'
import type { TestPerson } from '@server/testing/startTestServer'
import { startTestOffice, type TestOffice } from '../support/testOffice'

let server: TestOffice
let [anna, jan, maria, ewa, olga]: TestPerson[] = []
const manager = { role: 'Manager Zespołu' } as const
beforeAll(async () => {
  server = await startTestOffice()
  await server.documents.set(organizationPath('inne'), { name: 'Inne' })
  anna = await server.addPerson('Anna')
  jan = await server.addPerson('Jan')
  maria = await server.addPerson('Maria', manager)
  ewa = await server.addPerson('Ewa', { orgId: 'inne' })
  olga = await server.addPerson('Olga', { orgId: 'inne', ...manager })
  for (const person of [anna, jan, ewa]) await giveMoney(server.documents, person, 1000)
})
afterAll(() => server.close())

const call = async (person: TestPerson, name: string, body: object) =>
  expect(await server.call(person, name, body)).toMatchObject({ status: 200 })
const buy = (person: TestPerson, leadId: string, cena = 60) => call(person, 'gieldaKup', { leadId, cena })
const terms = { settlementType: 'flat', price: 60, splitPercent: 20, marketNote: 'Woli rano' }
const list = (person: TestPerson, id: string) =>
  call(person, 'gieldaWystaw', { akcja: 'wystaw', leadId: marketLeadId(id), ...terms })
const sell = async (person: TestPerson, id: string, premium: number, soldAt = nowIso()) =>
  (await server.documentsOf(person)).update(leadPath(marketLeadId(id)), {
    ...{ status: statusSprzedana, soldAt: nowIso(), amount: String(premium) },
    policies: [{ id: `p${premium}`, premium, insurer: 'Warta', policyCategory: 'life', soldAt }],
  })

/** What this person may read for his figures. */
async function buyersOf(person: TestPerson, orgId: string, widziCaleBiuro: boolean): Promise<readonly Lead[]> {
  const { uid, email } = person
  const documents = await server.documentsOf(person)
  const leads = await documents.list<LeadFields>(
    [leadsCollection],
    [leadVisibility({ uid, email, orgId, widziCaleBiuro })],
  )
  const own = where('seller', '==', uid)
  const asked = widziCaleBiuro ? anyOf(own, soldAtExchange(orgId)) : own
  return withFormerSales(
    leads.filter(isCountedClient),
    await documents.list<FormerSales>([formerSalesCollection], [asked]),
  )
}

async function monthOf(person: TestPerson, orgId = 'biuro'): Promise<number> {
  const buyers = await buyersOf(person, orgId, false)
  return computeMoneySummary({ currentLeads: [], buyers, isShown: isSaleOf(person) }).soldTotal
}

/** Its total in the team's panel, which the analytics must repeat, and what it says of Anna and Jan. */
async function officeMonth(boss = maria, orgId = 'biuro'): Promise<number[]> {
  const karty = await buyersOf(boss, orgId, true)
  const staff = [anna, jan, maria, ewa, olga].map(({ uid, email }) => ({ id: uid, email, name: '', role: '' }))
  const ofOffice = [ewa, olga].includes(boss) ? staff.slice(3) : staff.slice(0, 3)
  const { razem, lista } = obliczWynikiZespolu({ karty, orgId, ludzie: ofOffice.map((one) => ({ ...one, orgId })) })
  const analytics = getReportStats({
    ...{ people: ofOffice, leads: karty, orgId, user: boss, reportPeriod: 'this_month' },
    ...{ isActuallyAdminMode: true, selectedAgentFilter: 'all' },
  })
  expect(analytics.totalPremium).toBe(razem.skladka)
  const of = ({ uid }: TestPerson) => lista.find(({ osoba }) => osoba.id === uid)?.skladka ?? 0
  return [razem.skladka, of(anna), of(jan)]
}

async function soldByAnna(id: string): Promise<void> {
  await addStock(server.documents, id)
  await buy(anna, id, 50)
  await sell(anna, id, 800)
}

test('on offer, withdrawn, and bought by a colleague, who sells him another and lists him back to her', async () => {
  const told = async () => [await monthOf(anna), await monthOf(jan), await officeMonth()]
  await soldByAnna('colleagues')
  const before = [800, 0, [800, 800, 0]]
  expect(await told()).toEqual(before)
  await list(anna, 'colleagues')
  expect(await told()).toEqual(before)
  await call(anna, 'gieldaWystaw', { akcja: 'wycofaj', leadId: marketLeadId('colleagues') })
  expect(await told()).toEqual(before)
  await list(anna, 'colleagues')
  await buy(jan, 'colleagues')
  expect(await told()).toEqual(before)

  await sell(jan, 'colleagues', 300)
  expect(await told()).toEqual([800, 300, [1100, 800, 300]])
  await list(jan, 'colleagues')
  await buy(anna, 'colleagues')
  await sell(anna, 'colleagues', 50)
  expect(await told()).toEqual([850, 300, [1150, 850, 300]])
  // Her first sale goes with all that she has of him.
  await call(anna, 'gdprForgetClient', { leadId: marketLeadId('colleagues') })
  expect(await told()).toEqual([0, 300, [300, 0, 300]])
})

test('on offer, also what an insurer has told of in a list', async () => {
  const before = await monthOf(anna)
  await addStock(server.documents, 'listed')
  await buy(anna, 'listed', 50)
  await sell(anna, 'listed', 640, localDateKey())
  await list(anna, 'listed')
  expect(await monthOf(anna)).toBe(before + 640)
})

test('bought by another office, which learns nothing of it, until she has him forgotten', async () => {
  const [own, ofOffice] = [await monthOf(anna), await officeMonth()]
  await soldByAnna('strangers')
  await list(anna, 'strangers')
  await buy(ewa, 'strangers')
  const told = async () => [await monthOf(anna), (await officeMonth())[0]]
  const kept = [own + 800, ofOffice[0] + 800]
  expect(await told()).toEqual(kept)
  expect([await monthOf(ewa, 'inne'), await officeMonth(olga, 'inne')]).toEqual([0, [0, 0, 0]])

  const ofSale = allOf(where('listingId', '==', 'strangers'), where('sellerUid', '==', anna.uid))
  const [sale] = await server.documents.list<MarketPurchase>([purchasesCollection], [ofSale])
  const copy = [formerSalesCollection, `${sale.id}_${anna.uid}`]
  expect(JSON.stringify(await server.documents.find(copy))).not.toMatch(/Kowalska|strangers/)
  for (const person of [ewa, olga])
    await expect((await server.documentsOf(person)).find(copy)).rejects.toMatchObject({ code: 'permission-denied' })
  expect(await (await server.documentsOf(anna)).find([purchasesCollection, sale.id])).not.toHaveProperty('salesBefore')

  await call(ewa, 'gieldaReklamacja', { leadId: 'strangers', powod: 'deaf', notatka: '' })
  await call(ewa, 'gdprForgetClient', { leadId: marketLeadId('strangers') })
  expect(await told()).toEqual(kept)
  await call(maria, 'gdprForgetClient', { saleId: sale.id })
  expect(await told()).toEqual([own, ofOffice[0]])
})
