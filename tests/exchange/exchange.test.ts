/*
 * Plays the trade in contacts from both sides: buying, complaining, reselling, and sharing out
 * bonuses, each checked on the page and in the database. Stock and money are put in directly
 * through the server's own helpers, while the steps under test go through the browser. The app and
 * its wallets are shared by all tests here, so purchases are checked against a balance read
 * beforehand, and each listing has an id of its own.
 */
import { formatMoney } from '@/core/amounts/formatAmounts'
import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { marketLeadId } from '@/core/leads/marketLeads'
import { claimsCollection, leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { listingPath } from '@server/exchange/marketRecords'
import { readWallet } from '@server/money/wallets'
import { addStock, giveMoney, stockContact } from '@server/testing/marketStock'
import { phone } from '../support/browser'
import { button, choose, field, patiently } from '../support/controls'
import { showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 3 })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

/**
 * The text may stand in several places, and waiting on a locator with more than one match is an
 * error, hence first().
 */
const sees = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor()
/**
 * Counts on the confirming button being the first one in the alert.
 */
const agree = (page: Page) => page.getByRole('alertdialog').getByRole('button').first().click()
/**
 * Takes the id of the listing, not of the lead. A resale keeps the same document and changes its
 * owner, so one id serves before and after.
 */
const storedLead = (id: string) => app.documents.find<LeadFields>(leadPath(marketLeadId(id)))

async function balanceOf(person: string) {
  // The wallet has two parts, both in hundredths of a złoty: 1250 together gives 12.5.
  const { wlasne, premia } = await readWallet(app.documents, await app.uidOf(person))
  return (wlasne + premia) / 100
}

async function openMarket(page: Page): Promise<Page> {
  await page.locator('#lead_market').click()
  return page
}

/**
 * Expects the market to be open already, and returns only once the contact is unlocked, so callers
 * may go on to the client at once.
 */
async function buyHere(page: Page, id: string) {
  await page.locator(`#market-lead-${id}`).click()
  await button(page, 'Kupuję i Odblokowuję').click()
  await sees(page, /LEAD ODBLOKOWANY/)
}

async function openManagement(page: Page, name: string) {
  await showCard(page, name)
  const section = page.getByRole('button', { name: 'Zarządzanie', exact: true })
  // The button also closes the section, so it is pressed only when closed; list() comes here twice
  // on the same page.
  if ((await section.getAttribute('aria-expanded')) === 'false') await section.click()
}

test('whoever finds a contact dearer than she has read is told so, and can then buy him at the new price', async () => {
  await addStock(app.documents, 'dearer', { price: 55, contact: { ...stockContact, name: 'Ewa Droga' } })
  const before = await balanceOf('agent')
  const page = await openMarket(await app.openAs('agent'))
  await page.locator('#market-lead-dearer').click()
  // The price changes while the offer is open at 55, so the page asks for a purchase at a price
  // that no longer holds.
  await app.documents.update(listingPath('dearer'), { price: 65 })
  await button(page, 'Kupuję i Odblokowuję').click()
  // Waiting for the new price makes sure the first attempt has been answered before the balance is
  // read; nothing may have been taken by then.
  await page.getByRole('dialog').getByText(/^65/).waitFor()
  expect(await balanceOf('agent')).toBe(before)
  await button(page, 'Kupuję i Odblokowuję').click()
  await sees(page, /LEAD ODBLOKOWANY/)
  expect(await balanceOf('agent')).toBe(before - 65)
})

test('an agent buys a contact, finds him among his clients, complains, and gets his money back', async () => {
  await addStock(app.documents, 'bad', { price: 55 })
  const before = await balanceOf('agent')
  const page = await openMarket(await app.openAs('agent'))
  await page.locator('#market-lead-bad').waitFor()
  // Before the purchase the name must not stand anywhere in the text of the page.
  expect(await page.locator('body').innerText()).not.toContain(stockContact.name)
  await buyHere(page, 'bad')
  await sees(page, formatMoney(before - 55))

  await showList(page)
  await openManagement(page, stockContact.name)
  await button(page, 'Zgłoś Reklamację (Escrow)').click()
  await choose(page, 'Główny powód reklamacji', 'Błędny numer / Nie ma takiej osoby')
  await field(page, 'Krótki opis sytuacji / Dowód').fill('Numer nie istnieje.')
  await button(page, 'Wyślij zgłoszenie do Administracji').click()
  await sees(page, /Klient zablokowany do czasu werdyktu/)

  const owner = await app.openAs('owner')
  await owner.locator('#super_admin_dashboard').click()
  await owner.getByRole('tab', { name: 'Giełda', exact: true }).click()
  const complaint = owner.getByRole('listitem').filter({ hasText: stockContact.name })
  await complaint.getByText(/Błędny numer.*Numer nie istnieje/).waitFor()
  await button(complaint, 'Rozpatrz').click()
  await owner.getByRole('radio', { name: 'Uznaj' }).check()
  await field(owner, 'Uzasadnienie dla kupującego').fill('Numer faktycznie nie działa.')
  await button(owner, 'Zapisz decyzję').click()
  await sees(owner, 'Decyzja zapisana.')
  // A decided complaint leaves the owner's list.
  await complaint.waitFor({ state: 'detached' })

  // The balance is back where it began, so the whole 55 was returned.
  expect(await balanceOf('agent')).toBe(before)
  await openMarket(page)
  await button(page, 'Reklamacje i ogłoszenia').click()
  await sees(page, 'REKLAMACJA UZNANA')
  await sees(page, '"Numer faktycznie nie działa."')
})

test('a bought client is listed, withdrawn, listed again, and another office gets him without the work done on him', async () => {
  const buyer = await app.addPerson('zofia', { name: 'Zofia Obca', orgId: 'inne-biuro' })
  // Both sides need money: the agent for the purchase and for the fee of 10 at each listing, the
  // other office for the price.
  await giveMoney(app.documents, buyer, 200)
  await giveMoney(app.documents, { uid: await app.uidOf('agent') }, 200)
  const contact = { ...stockContact, name: 'Celina Wrzos' }
  await addStock(app.documents, 'good', { price: 50, contact })
  const page = await openMarket(await app.openAs('agent'))
  await buyHere(page, 'good')
  const ofAgent = { leadId: marketLeadId('good'), orgId: 'biuro-lipowa', agentUid: await app.uidOf('agent') }
  // The same word goes into a claim, the sticky note and the summary, so that one search shows
  // whether any of the agent's work reached the buyer.
  await app.documents.set([claimsCollection, 'secret'], { ...ofAgent, opis: 'Sekret', terminy: [] })
  await app.documents.update(leadPath(marketLeadId('good')), { stickyNote: 'Sekret', aiSummary: 'Sekret' })

  async function list() {
    await showList(page)
    await openManagement(page, contact.name)
    await button(page, 'Wystaw na Giełdę B2B').click()
    const submit = button(page, 'Wystaw za 50 PLN')
    const note = field(page, 'Krótka notatka dla kupującego agenta')
    // With an empty note the offer cannot be sent, and a note with the client's surname, here
    // Wrzos, is turned down. When the form opens with a note already in it, these checks are
    // skipped and the note is sent as it stands.
    if ((await note.inputValue()) === '') {
      expect(await submit.isDisabled()).toBe(true)
      await note.fill('Zapytać o panią Wrzos')
      await submit.click()
      await sees(page, /Usuń z niej nazwisko/)
      await note.fill('Woli rozmowę po południu')
    }
    await submit.click()
    await sees(page, 'Lead wystawiony! Pobrano 10 PLN prowizji.')
  }
  await list()
  await openMarket(page)
  await button(page, 'Reklamacje i ogłoszenia').click()
  await page.getByRole('tab', { name: 'Wystawione (1)' }).click()
  await button(page, 'Wycofaj').click()
  await agree(page)
  await page.getByRole('tab', { name: 'Wystawione (0)' }).waitFor()
  // Withdrawing leaves the client with the agent's office, at the price that was paid for him.
  expect(await storedLead('good')).toMatchObject({ orgId: 'biuro-lipowa', price: 50 })
  await list()

  // What is planned with him does not take him off the exchange.
  await button(page, 'Zaplanuj').click()
  const plan = page.getByRole('dialog')
  await plan.getByRole('textbox', { name: /^Wybierz datę/ }).fill('05.05.2031')
  await button(plan, 'Dodaj do grafiku').click()
  await plan.waitFor({ state: 'detached' })

  // What he is still typing on the card comes back to him, and never to the buyer.
  await field(page, 'Notatka').fill('Sekret, ma długi')
  const other = await openMarket(await app.openAs(buyer))
  await buyHere(other, 'good')
  // Found by the unsaved words themselves, which proves that the dialog hands them back.
  const lost = page.getByRole('dialog').filter({ hasText: 'Sekret, ma długi' })
  // It came while he typed, and takes no press until he has seen it.
  await lost.waitFor()
  await page.waitForTimeout(1000)
  await button(lost, 'Zamknij').click()
  await showList(other)
  await showCard(other, contact.name)
  expect(await other.locator('article').innerText()).not.toContain('Sekret')
  // Searches the whole stored lead as text, so fields that the card doesn't show are covered as
  // well.
  expect(JSON.stringify(await storedLead('good'))).not.toContain('Sekret')
  expect(await storedLead('good')).toMatchObject({ agentUid: buyer.uid, orgId: 'inne-biuro' })

  await openMarket(page)
  await button(page, 'Reklamacje i ogłoszenia').click()
  await page.getByRole('tab', { name: 'Wystawione (1)' }).click()
  await sees(page, 'Sprzedane')
  // count() doesn't wait, so it is read only after the sold mark is on the page. A sold client
  // can't be withdrawn.
  expect(await button(page, 'Wycofaj').count()).toBe(0)
})

test('a tapped notification opens its offer, also while the list of offers is still on its way', async () => {
  await addStock(app.documents, 'fresh', { price: 20 })
  // The delay is set up in prepare so that it is in place before the app first asks for the
  // offers.
  const page = await app.openAs('agent', phone, {
    prepare: (blank) =>
      blank.route('**/gieldaLeady', async (route) => {
        // This setTimeout comes from node:timers/promises, so awaiting it holds the request back
        // for three seconds.
        await setTimeout(3000)
        await route.continue()
      }),
  })
  await page.getByRole('button', { name: 'Menu główne' }).waitFor()
  const payload = { type: 'MARKET_LEAD', marketLeadId: 'fresh' }
  // Stands in for the tap by posting the message to the page's own window. The menu is awaited
  // first, because a message sent before the app is running would go unheard.
  await page.evaluate((message) => postMessage(message), { type: 'PUSH_CLICKED', payload })
  await button(page, 'Kupuję i Odblokowuję').waitFor()
})

test('an agent looks up what the web says of a client, and keeps it on his card', async () => {
  const uid = await app.uidOf('agent2')
  const path = leadPath('baker')
  const ofAgent = { agentUid: uid, agentEmail: 'agent2@kelvo.example', orgId: 'biuro-lipowa', status: 'Nowy' }
  // The history starts empty, so the entry read at the end can only have been added during the
  // test.
  await app.documents.set(path, { ...ofAgent, name: 'Daria Rogal', history: [] })
  const page = await showList(await app.openAs('agent2'))
  await showCard(page, 'Daria Rogal')
  const extra = page.getByRole('button', { name: 'Dodatkowe Dane', exact: true })
  if ((await extra.getAttribute('aria-expanded')) === 'false') await extra.click()
  await button(page, 'Profil biznesowy z sieci').click()
  await button(page.getByRole('dialog'), 'Szukaj').click()
  await sees(page, '8/10')
  expect(await page.getByRole('link', { name: /Piekarnia Rogalik/ }).getAttribute('href')).toBe(
    'https://rogalik.example/',
  )
  await button(page, 'Uzupełnij dane firmy').click()
  await sees(page, 'Dane firmy uzupełnione.')
  await button(page, 'Dodaj do historii').click()
  await sees(page, /Raport zapisany/)
  const lead = await app.documents.find<LeadFields>(path)
  expect(lead).toMatchObject({ companyName: 'Piekarnia Rogalik', nip: '7770001234', address: 'Rynek 1, Poznań' })
  // The newest entry is last. [^]* also runs across line breaks, which a dot would not, and the
  // three parts must come in this order.
  expect(lead?.history?.at(-1)?.content).toMatch(/WYNIK ŚLEDZTWA[^]*Ocena Ryzyka: 8\/10[^]*- Piekarnia działa/)
})

test('a manager shares out the pool, takes one share back, and the agent sees his bonus on the phone', async () => {
  const page = await app.openAs('manager')
  await page.locator('#panel_menadzera').click()
  await page.getByRole('tab', { name: 'Pula Giełdy' }).click()
  const amountFor = (name: string) => page.getByLabel(`Nowa premia (zł): ${name}`)
  const share = button(page, 'Rozdziel premie')
  await amountFor('Karolina Sadowska').fill('100000')
  // Far too large an amount already locks the button, before anything is sent.
  expect(await share.isDisabled()).toBe(true)
  // Amounts are typed with a decimal comma: 12,5 and 20 make the 32,50 shown as the total.
  await amountFor('Karolina Sadowska').fill('12,5')
  await amountFor('Ewa Bielak').fill('20')
  await sees(page, 'Razem: 32,50 zł')
  // Pressed without a reason, the button asks for one and shares out nothing yet; the second press
  // leads to the confirmation.
  await share.click()
  await sees(page, 'Za co jest premia')
  await field(page, 'Za co jest premia (co najmniej 3 znaki)').fill('Za wzorową obsługę')
  await share.click()
  await agree(page)
  await sees(page, 'Premie zostały rozdzielone.')

  const entry = page.getByRole('listitem').filter({ hasText: 'Premia: Ewa Bielak' })
  await button(entry, 'Cofnij').click()
  await agree(page)
  await sees(page, 'Cofnięto 20,00 zł.')
  // Only the 20 of the cancelled entry goes back, leaving that wallet at 0, while the other person
  // keeps her 12.5.
  await expect.poll(() => balanceOf('assistant'), patiently).toBe(0)
  expect(await balanceOf('agent3')).toBe(12.5)

  const agent = await app.openAs('agent3', phone)
  await agent.getByRole('button', { name: 'Menu główne' }).tap()
  await agent.getByRole('button', { name: 'Centrum konta' }).tap()
  await agent.getByRole('tab', { name: 'Premie' }).tap()
  // The reason typed by the manager is what the agent reads beside her bonus.
  await sees(agent, /Za wzorową obsługę/)
})
