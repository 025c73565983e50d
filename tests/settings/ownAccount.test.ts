// What a person does to his own account: password, second factor, the office's details, the activation code.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { totpCode } from '@server/accounts/totp'
import { organizationPath, supportAccessCollection, userPath } from '@/core/database/paths'
import { button } from '../support/controls'
import { copiesOn, mainMenu, openSecuritySettings, sendPassword, untilReloaded } from '../support/frontDoor'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp()
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function openAccountTab(person: { email: string }, tab: string): Promise<Page> {
  const page = await app.openAs(person)
  await button(page, 'Centrum konta').click()
  await page.getByRole('tab', { name: tab }).click()
  return page
}

test('a new password holds from now on, and the other device loses its session and its copy', async () => {
  const person = await app.addPerson('careful', { fcmToken: 'stolen' }, 'stare-haslo')
  const other = await app.openAs(person)
  await expect.poll(() => copiesOn(other)).not.toEqual([])
  const page = await openAccountTab(person, 'Hasło')
  async function send(password: string, repeated: string, answer: string) {
    await page.getByLabel('Nowe hasło', { exact: true }).fill(password)
    await page.getByLabel('Powtórz nowe hasło').fill(repeated)
    await page.keyboard.press('Enter')
    await page.getByText(answer).waitFor()
  }

  await send('12345', 'inne', 'Hasło musi mieć min. 6 znaków')
  await send('nowe-haslo', 'inne-haslo', 'Podane hasła nie są identyczne!')
  await untilReloaded(other, () => send('nowe-haslo', 'nowe-haslo', 'Hasło zostało zmienione pomyślnie!'))
  expect(await copiesOn(other)).toEqual([])
  expect(await app.documents.find(userPath(person.uid))).toHaveProperty('fcmToken', null)

  await sendPassword(other, person.email, 'stare-haslo')
  await other.getByText('Nieprawidłowy e-mail lub hasło').waitFor()
  await sendPassword(other, person.email, 'nowe-haslo')
  await mainMenu(other).waitFor()
  expect(await page.getByLabel('Powtórz nowe hasło').inputValue()).toBe('')
})

test('a tab of the settings is not left with something typed, unless the person says so', async () => {
  const page = await app.openAs(await app.addPerson('typist'))
  await openSecuritySettings(page)
  const tab = (name: string) => page.getByRole('tab', { name })
  const sender = page.getByLabel('Podpis w SMS-ach')
  await tab('Automatyzacje').click()
  await sender.fill('Ola z Lipowej')

  await tab('Wynagrodzenie').click()
  await button(page, 'Wróć do edycji').click()
  expect(await sender.inputValue()).toBe('Ola z Lipowej')
  await button(page, 'Zapisz SMS-y').click()
  await page.getByText('Automatyczne SMS-y są zapisane').waitFor()
  await tab('Wynagrodzenie').click()
  await page.getByLabel('Procent prowizji').first().waitFor()
})

test('technical support is let in and shut out only with a connection, and the page never says otherwise', async () => {
  const { uid, email } = await app.addPerson('consenting')
  const page = await app.openAs({ email })
  const consent = () => app.documents.find([supportAccessCollection, uid])
  await openSecuritySettings(page)

  const notice = page.getByText(/^Brak połączenia/)
  await page.context().setOffline(true)
  await notice.waitFor()
  await button(page, 'Wpuść pomoc techniczną na 5 minut').click()
  await page.getByText(/Nie udało się otworzyć dostępu: .*połączenie z internetem/).waitFor()
  await page.getByText('Dostęp zamknięty').waitFor()
  await page.context().setOffline(false)
  await notice.waitFor({ state: 'detached' })
  expect(await consent()).toBeNull()

  await button(page, 'Wpuść pomoc techniczną na 5 minut').click()
  await page.getByText(/Dostęp otwarty — zostało 0[45]:/).waitFor()
  expect(await consent()).not.toBeNull()
  await button(page, 'Zamknij dostęp teraz').click()
  await page.getByText('Dostęp zamknięty').waitFor()
  expect(await consent()).toBeNull()
})

test("the office's details are its owner's to change, and the others' to read", async () => {
  const founder = await app.addPerson('founder', { role: 'Manager Zespołu', orgId: 'lipowa' })
  await app.documents.set(organizationPath('lipowa'), { name: 'Lipowa', ownerEmail: founder.email })
  const colleague = await openAccountTab(await app.addPerson('colleague', { orgId: 'lipowa' }), 'Biuro')
  const page = await openAccountTab(founder, 'Biuro')

  await page.getByLabel('Nazwa firmy').fill(' Biuro Lipowa ')
  await page.getByLabel('NIP').fill('5260250274')
  await page.keyboard.press('Enter')
  await page.getByText('Dane biura zostały zapisane.').waitFor()

  await colleague.getByRole('dialog').getByText('5260250274').waitFor()
  expect(await colleague.getByRole('dialog').getByRole('textbox').count()).toBe(0)
  expect(await app.documents.find(organizationPath('lipowa'))).toMatchObject({ companyName: 'Biuro Lipowa' })
})

test("the installation's owner names his office, which has no record yet", async () => {
  const page = await openAccountTab(await app.addPerson('owner', { orgId: 'centrala' }), 'Biuro')
  await page.getByLabel('Nazwa firmy').fill('Centrala')
  await page.keyboard.press('Enter')
  await expect.poll(() => app.documents.find(organizationPath('centrala'))).toMatchObject({ companyName: 'Centrala' })
})

test('a manager who has just set a second factor may demand one, and may drop his own only without that demand', async () => {
  await app.documents.set(organizationPath('male'), { name: 'Małe biuro' })
  const boss = await app.addPerson('boss', { role: 'Manager Zespołu', orgId: 'male' })
  const adviser = await app.addPerson('adviser', { orgId: 'male' })
  const page = await app.openAs(boss)
  const flipDemand = () => page.getByRole('switch', { name: 'Wymagaj 2FA od wszystkich' }).click()
  const removal = page.getByRole('button', { name: /^Wyłącz \(TOTP/ })
  await openSecuritySettings(page)
  await flipDemand()
  await page.getByText('Najpierw włącz logowanie dwuetapowe').waitFor()

  await button(page, 'Włącz weryfikację dwuetapową').click()
  await page.getByRole('button', { name: /Pokaż klucz/ }).click()
  const key = (await page.getByText(/^([A-Z2-7]{4} ){7}/).innerText()).replaceAll(' ', '')
  await page.getByLabel('Krok 2').fill(await totpCode(key))
  await removal.waitFor()
  await flipDemand()
  await page.getByRole('alertdialog').getByRole('button').first().click()
  const standing = async () => (await app.identify(adviser.token))?.standing
  await expect.poll(standing).toBe('needs-second-factor')
  await removal.waitFor({ state: 'detached' })

  await flipDemand()
  // The button is back before the server has heard that it may be pressed.
  await expect.poll(standing).not.toBe('needs-second-factor')
  await removal.click()
  await page.getByText('Weryfikacja dwuetapowa została wyłączona.').waitFor()
  await page.reload()
  await openSecuritySettings(page)
  await page.getByText('Weryfikacja dwuetapowa jest wyłączona.').waitFor()
})

test('the activation code goes to a corrected number, but not twice in a row', async () => {
  const email = 'newcomer@kelvo.example'
  const { uid } = await app.accounts.createAccount({ email, name: 'Nowy', emailVerified: false })
  const profile = { email, name: 'Nowy', role: 'Doradca', orgId: 'ind_nowy_1', phone: '600100200' }
  await app.documents.set(userPath(uid), { ...profile, smsActivationCode: 'pending' })
  const page = await app.openAs({ email })
  const number = page.getByLabel('Numer telefonu')

  await button(page, 'Popraw numer').click()
  await number.fill('600 70')
  await number.press('Enter')
  await page.getByText('Podaj poprawny numer telefonu').waitFor()
  await number.fill('600 700 800')
  await untilReloaded(page, () => number.press('Enter'))
  await page.getByText('600700800').waitFor()

  await Promise.all([page.waitForResponse('**/resendActivationSms'), button(page, 'Wyślij ponownie').click()])
  const messages = (await app.outbox()).filter(({ channel }) => channel === 'sms')
  expect(messages).toMatchObject([{ to: expect.stringContaining('600700800') }])
  await page.getByLabel('Kod z SMS-a').fill(/\d{6}/.exec(messages[0].text)![0])
  await page.keyboard.press('Enter')
  await mainMenu(page).waitFor()
})
