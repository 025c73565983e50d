// From a new colleague's first day to the end of all his sessions.
import type { Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { ensureOwner } from '@server/accounts/ensureOwner'
import { totpCode } from '@server/accounts/totp'
import { desktop } from '../support/browser'
import { button } from '../support/controls'
import {
  leaveUntilLocked,
  mailedLink,
  mainMenu,
  openSecuritySettings,
  sendPassword,
  untilReloaded,
} from '../support/frontDoor'
import { demoPassword, startApp, type TestApp } from '../support/startApp'

const password = 'Dobre-haslo-1'
const pin = '246810'

async function ownerAddsAgent(app: TestApp, email: string) {
  const page = await app.open()
  await sendPassword(page, 'owner@kelvo.example', demoPassword)
  const skipPhone = page.getByRole('button', { name: /^Pominę na razie/ })
  await skipPhone.or(mainMenu(page)).waitFor()
  if (await skipPhone.isVisible()) await skipPhone.click()

  await button(page, 'Twój Zespół').click()
  await page.getByLabel('Imię i nazwisko').fill('Nina Nowa')
  await page.getByLabel('Adres e-mail').fill(email)
  await page.getByLabel('Hasło Startowe').fill(password)
  await page.getByLabel('Potwierdź Hasło').fill(password)
  await page.keyboard.press('Enter')
  await page.getByText('Utworzono konto dla Nina Nowa').waitFor()
  await page.close()
}

async function completeSignupBySms(app: TestApp, page: Page) {
  await page.getByText('Mam biuro').click()
  await page.getByLabel('Imię i nazwisko').fill('Sam Swój')
  await button(page, 'Wejdź do systemu').click()
  await page.getByText('Podaj nazwę biura.').waitFor()
  await page.getByLabel('Nazwa biura').fill('Biuro Sama')
  await page.getByLabel('Telefon').fill('600 700 800')
  await untilReloaded(page, () => button(page, 'Wejdź do systemu').click())

  const sms = (await app.outbox()).find(({ channel }) => channel === 'sms')!
  const [code] = /\d{6}/.exec(sms.text)!
  await page.getByLabel('Kod z SMS-a').fill(code === '000000' ? '111111' : '000000')
  await page.keyboard.press('Enter')
  await page.getByText('Błędny kod SMS!').waitFor()
  await page.getByLabel('Kod z SMS-a').fill(code)
  await untilReloaded(page, () => page.keyboard.press('Enter'))
}

/** Gives the key that the authenticator app would hold. */
async function setSecondFactor(app: TestApp, page: Page, email: string): Promise<string> {
  await button(page, 'Włącz weryfikację dwuetapową').click()
  await button(page, 'Wyślij link potwierdzający').click()
  await page.getByText(`Wysłaliśmy link na ${email}`).waitFor()
  await button(page, 'Link kliknięty, sprawdź').click()
  await page.getByText('Adres nadal nie jest potwierdzony').waitFor()

  const mailbox = await app.open(desktop, { path: await mailedLink(app, email) })
  await mailbox.getByRole('link', { name: 'Przejdź do logowania' }).click()
  await mailbox.getByText('E-mail zweryfikowany').waitFor()
  await mailbox.close()

  await button(page, 'Link kliknięty, sprawdź').click()
  await page.getByAltText('Kod QR do aplikacji').waitFor()
  await page.getByRole('button', { name: /Pokaż klucz/ }).click()
  const key = (await page.getByText(/^([A-Z2-7]{4} ){7}/).innerText()).replaceAll(' ', '')
  await page.getByLabel('Krok 2').fill(await totpCode(key))
  await page.getByText('Weryfikacja dwuetapowa jest włączona').waitFor()
  return key
}

async function lockAndUnlock(page: Page) {
  await page.getByLabel('Nowy PIN (6 cyfr)').fill(pin)
  await page.getByLabel('Powtórz nowy PIN').fill(pin)
  await button(page, 'Zapisz PIN').click()
  await page.getByText('PIN jest ustawiony').waitFor()

  await leaveUntilLocked(page)
  await page.reload()
  await page.locator('dialog [aria-busy="false"]').waitFor()
  await page.keyboard.type('000000')
  await page.getByText('Nieprawidłowy PIN (1/5 prób)').waitFor()
  for (const digit of pin) await button(page, digit).click()
  await page.getByText('Sesja zablokowana').waitFor({ state: 'detached' })
}

describe.each([
  ['an empty server', false],
  ['the sample office', true],
])('on %s', (_, demo) => {
  test('people come in, secure their account, lock it and leave everywhere', async ({ onTestFinished }) => {
    const app = await startApp({ demo })
    onTestFinished(() => app.close())
    if (!demo) await ensureOwner({ ...app, settings: { ...app.settings, OWNER_PASSWORD: demoPassword } })

    await ownerAddsAgent(app, 'nina@biuro.example')
    const agent = await app.open()
    await sendPassword(agent, 'nina@biuro.example', password)
    await mainMenu(agent).getByText('Nina Nowa').waitFor()
    await agent.close()

    const email = 'sam@biuro.example'
    await app.accounts.createAccount({ email, password, name: '', emailVerified: false })
    const page = await app.open(desktop, { prepare: (blank) => blank.clock.install() })
    await sendPassword(page, email, password)
    await completeSignupBySms(app, page)
    await button(page, 'Nie pokazuj mi tego automatycznie').click()

    await openSecuritySettings(page)
    const key = await setSecondFactor(app, page, email)
    await untilReloaded(page, () => mainMenu(page).getByRole('button', { name: 'Wyloguj się' }).click())
    await sendPassword(page, email, password)
    // The code of this half minute was used up by the set-up.
    await page.getByPlaceholder('000000').fill(await totpCode(key, Date.now() + 30_000))
    await button(page, 'Potwierdź kod').click()

    await openSecuritySettings(page)
    await lockAndUnlock(page)

    const farewells: string[] = []
    page.on('dialog', (notice) => notice.accept().then(() => farewells.push(notice.message())))
    const elsewhere = await app.openAs({ email })
    await openSecuritySettings(elsewhere)
    await button(elsewhere, 'Wyloguj wszędzie').click()
    await elsewhere.getByRole('alertdialog').getByRole('button').first().click()
    await button(page, 'Zaloguj się').waitFor()
    await button(elsewhere, 'Zaloguj się').waitFor()
    expect(farewells).toEqual([expect.stringContaining('wylogowane ze wszystkich urządzeń')])
  })
})
