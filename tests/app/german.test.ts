// Whoever works in German meets no Polish but data, also in what the server answers and sends.
import { readdirSync, readFileSync } from 'node:fs'
import type { Locator, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { leadPath, organizationPath, userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { translateInto } from '@/core/texts/text'
import { listingPath } from '@server/exchange/marketRecords'
import { activationMark } from '@server/functions/auth/activationCodes'
import { addStock, giveMoney } from '@server/testing/marketStock'
import { button } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
const inGerman = { storage: { kelvo_language: 'de' } }
const de = (key: string, values = {}) => translateInto('de', key, values)

beforeAll(async () => {
  app = await startApp()
  for (const orgId of ['biuro', 'ost']) await app.documents.set(organizationPath(orgId), { name: `Büro ${orgId}` })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const wordsOf = (text: string) => text.toLowerCase().match(/\p{L}{2,}/gu) ?? []

function catalogueWords(language: string): Set<string> {
  const files = readdirSync(`catalogues/${language}`, { recursive: true, encoding: 'utf8' })
  const texts = files
    .filter((file) => file.endsWith('.json'))
    .flatMap((file) => Object.values<string>(JSON.parse(readFileSync(`catalogues/${language}/${file}`, 'utf8'))))
  return new Set(texts.flatMap(wordsOf))
}

const germanWords = catalogueWords('de')
const polishWords = new Set([...catalogueWords('pl')].filter((word) => !germanWords.has(word)))
const polishIn = (text: string) => wordsOf(text).filter((word) => polishWords.has(word) || /[ąćęłńśźż]/.test(word))

/** With what is read out or shown on a pointer. */
const textOf = (part: Locator) =>
  part.evaluate((root: HTMLElement) => {
    const named = [...root.querySelectorAll('[placeholder], [aria-label], [title], [alt]')].filter((one) =>
      one.checkVisibility({ visibilityProperty: true }),
    )
    const names = ['placeholder', 'aria-label', 'title', 'alt']
    return [root.innerText, ...named.flatMap((one) => names.map((name) => one.getAttribute(name)))].join('\n')
  })

async function expectNoPolish(page: Page, part = page.locator('body')) {
  expect(polishIn(await textOf(part))).toEqual([])
}

test('a wrong code at sign-in', async () => {
  const [email, password] = ['karl@kelvo.example', 'Gutes-Passwort-1']
  const { uid } = await app.accounts.createAccount({ email, password, name: 'Karl', emailVerified: false })
  const profile: Partial<UserProfile> = { email, name: 'Karl', orgId: 'biuro', phone: '+48600100200' }
  await app.documents.set(userPath(uid), { ...profile, role: 'Doradca', smsActivationCode: activationMark })
  const page = await app.open(undefined, inGerman)
  await expectNoPolish(page)
  await page.locator('[type=email]').fill(email)
  await page.locator('[type=password]').fill(password)
  await page.keyboard.press('Enter')
  await page.getByLabel(de('sek.SmsVerificationScreen.kodZSms')).fill('000000')
  await page.keyboard.press('Enter')
  await page.getByText(de('app.toastActivationError')).waitFor()
  await expectNoPolish(page)
})

test('a purchase that the server refuses', async () => {
  const buyer = await app.addPerson('uwe')
  await giveMoney(app.documents, buyer, 100)
  await addStock(app.documents, 'sold', { location: '', verifiedDesc: 'Möchte die Familie absichern.' })
  const page = await app.openAs(buyer, undefined, inGerman)
  await page.locator('#lead_market').click()
  await page.locator('#market-lead-sold').click()
  await app.documents.delete(listingPath('sold'))
  await button(page, de('marketplace.buyAndUnlock')).click()
  await page.getByText(de('server.exchange.gone')).waitFor()
  await expectNoPolish(page)
})

test('a needs analysis with a gap', async () => {
  const agent = await app.addPerson('heike')
  await app.documents.set(leadPath('otto'), { ...clientOf(agent), name: 'Otto Klein', deleted: false, history: [] })
  const page = await app.openAs(agent, undefined, inGerman)
  await showCard(await showList(page), 'Otto Klein')
  await button(page, de('sek.AnalizaPotrzeb.przygotujAnalizePotrzeb')).click()
  const editor = page.getByRole('dialog')
  await editor.getByText('•').first().waitFor()
  await expectNoPolish(page, editor)
})

test('the clients of a campaign, and the weekdays on which nobody is to come', async () => {
  const agent = await app.addPerson('jutta')
  await app.documents.set(leadPath('karl'), { ...clientOf(agent), name: 'Karl Weber', email: 'karl@weber.example' })
  const page = await app.openAs(agent, undefined, inGerman)
  await button(page, de('nav.tools')).click()
  await page.locator('#email_studio').click()
  await button(page, de('emailStudio.addMyClientsButton')).click()
  await page.getByText('Karl Weber').waitFor()
  await expectNoPolish(page, page.getByRole('dialog'))
  await page.keyboard.press('Escape')

  await page.locator('#calendar').click()
  await button(page, de('blokadyKalendarza.przycisk')).click()
  await button(page, 'So').waitFor()
  await expectNoPolish(page, page.getByRole('dialog'))
})

test('an invitation', async () => {
  const owner = await app.addPerson('owner', { role: 'Administrator Systemu', orgId: 'kelvo-main' })
  const director = await app.addPerson('ute', { role: 'Manager Zespołu', orgId: 'ost' })
  const change = (body: object) => app.call(owner, 'strukturaZarzadzaj', body)
  const { answer } = await change({ akcja: 'utworz', nazwa: 'West' })
  const strukturaId = (answer.struktura as { id: string }).id
  await change({ akcja: 'dodajBiuro', strukturaId, orgId: 'biuro' })
  await change({ akcja: 'ustawDyrektora', strukturaId, email: director.email })

  const page = await app.openAs(director, undefined, inGerman)
  await page.locator('#struktura').click()
  await page.getByRole('tab', { name: de('strukturaDyrektor.sekcjaKonta') }).click()
  await button(page, de('agenciStruktury.dodajAgenta')).click()
  await page.getByLabel(de('agenciStruktury.imie')).fill('Jens')
  await page.getByLabel(de('agenciStruktury.email')).fill('jens@kelvo.example')
  await page.getByRole('combobox', { name: de('agenciStruktury.biuro') }).click()
  await page.getByRole('option', { name: 'Büro biuro' }).click()
  await button(page, de('agenciStruktury.zalozIWyslij')).click()
  await page.getByText('jens@kelvo.example').first().waitFor()
  await expectNoPolish(page)

  const mail = (await app.outbox()).find(({ to }) => to === 'jens@kelvo.example')!
  expect(mail.subject).toBe(de('server.accounts.invitationMailSubject'))
  expect(polishIn(mail.text.replace(/<[^>]*>/g, ' '))).toEqual([])
})
