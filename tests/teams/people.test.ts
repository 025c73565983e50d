import { readFile } from 'node:fs/promises'
import { strFromU8, unzipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { newHardDeadline } from '@/core/secretariat/hardDeadlines'
import {
  hardDeadlinesCollection,
  leadPath,
  leadsCollection,
  organizationPath,
  organizationsCollection,
  userPath,
} from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { warsawDateInDays } from '@/core/time/today'
import { desktop } from '../support/browser'
import { button, choose } from '../support/controls'
import { mainMenu, sendPassword } from '../support/frontDoor'
import { clientOf, showCard } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

const startingPassword = 'Haslo_123'
const patiently = { timeout: 20_000 }

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 12 })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const sees = (page: Page, text: string | RegExp) => page.getByText(text).first().waitFor()
const agree = (page: Page) => page.getByRole('alertdialog').getByRole('button').first().click()
const flip = (page: Page, name: string) => page.getByRole('switch', { name, exact: true }).click()

async function openTeam(person: string): Promise<Page> {
  const page = await app.openAs(person)
  await mainMenu(page).getByText('Twój Zespół').click()
  return page
}

async function openSettings(person: string, tab: string): Promise<Page> {
  const page = await app.openAs(person)
  const entry = mainMenu(page).getByRole('button', { name: 'Ustawienia', exact: true })
  await mainMenu(page).waitFor()
  if (!(await entry.isVisible())) await mainMenu(page).getByText('Ustawienia i pomoc').click()
  await entry.click()
  await page.getByRole('tab', { name: tab }).click()
  return page
}

async function sendAccountForm(page: Page, name: string, email: string) {
  await page.getByLabel('Imię i nazwisko').fill(name)
  await page.getByLabel('(Login)').fill(email)
  await page.getByLabel('Hasło Startowe').fill(startingPassword)
  await page.getByLabel('Potwierdź Hasło').fill(startingPassword)
  await page.keyboard.press('Enter')
}

async function profileOf(person: string) {
  return (await app.documents.find<UserProfile>(userPath(await app.uidOf(person))))!
}

async function officeOf(person: string) {
  return app.documents.find<Organization>(organizationPath((await profileOf(person)).orgId))
}

test('a manager adds a colleague, switches him off and on again, and he signs in', async () => {
  const page = await openTeam('manager')
  await sendAccountForm(page, 'Nowy Doradca', 'Nowy@kelvo.example')
  await sees(page, 'SUKCES: Utworzono konto dla Nowy Doradca (Rola: Doradca)')
  expect(await profileOf('nowy')).toMatchObject({ orgId: (await profileOf('manager')).orgId, role: 'Doradca' })

  const row = page.getByRole('row', { name: /nowy@kelvo/ })
  await row.getByRole('button', { name: /^Wyłącz konto/ }).click()
  await agree(page)
  await sees(page, 'Konto Nowy Doradca wyłączone.')
  expect(await profileOf('nowy')).toMatchObject({ isBlocked: true })

  await row.getByRole('button', { name: /^Konto wyłączone/ }).click()
  await agree(page)
  await sees(page, 'Konto Nowy Doradca znów działa.')

  const his = await app.open(desktop)
  await sendPassword(his, 'nowy@kelvo.example', startingPassword)
  await his.getByPlaceholder('Hasło', { exact: true }).waitFor({ state: 'detached' })
})

test('an agent leaves, and his clients find a new adviser', async () => {
  const { orgId } = await profileOf('manager')
  const leaver = await app.addPerson('zenon', { name: 'Zenon Wolny', orgId })
  const lead = { ...clientOf(leaver), orgId, history: [] }
  const meeting = { id: 'm', topic: 'Spotkanie u klienta', date: warsawDateInDays(3), time: '10:00' }
  await app.documents.set(leadPath('bozena'), { ...lead, name: 'Bożena Kruk', status: 'Kontakt', meetings: [meeting] })
  await app.documents.set(leadPath('kazimierz'), { ...lead, name: 'Kazimierz Lont', status: 'W obsłudze' })
  const deadline = newHardDeadline({
    ...{ orgId, ownerUid: leaver.uid, ownerEmail: leaver.email, actorEmail: leaver.email, leadId: 'bozena' },
    ...{ title: 'Wypowiedzenie OC', consequence: 'Przedłuży się', kind: 'umowa', date: warsawDateInDays(9) },
  })
  await app.documents.set([hardDeadlinesCollection, 'oc'], deadline)

  const page = await openTeam('manager')
  const row = page.getByRole('row', { name: /zenon@kelvo/ })
  await row.getByText('Ubezpieczenia Lipowa').waitFor()
  await row.getByRole('button', { name: /^Wyłącz konto/ }).click()
  await sees(page, 'zostaną klienci: 2. Nadchodzące spotkania z nimi: 1. Otwarte terminy: 1.')
  await agree(page)
  await sees(page, 'Konto Zenon Wolny wyłączone.')

  const left = (count: number) => page.getByRole('listitem').filter({ hasText: `bez doradcy: ${count}` })
  const ofLeaver = (count: number) => left(count).filter({ hasText: 'Zenon Wolny: konto wyłączone' })
  async function openPanel() {
    await page.locator('#panel_menadzera').click()
    await page.getByRole('button', { name: /^Pokaż wszystkie/ }).click()
  }
  for (const [count, name] of [
    [2, 'Bożena'],
    [1, 'Kazimierz'],
  ] as const) {
    await openPanel()
    await button(ofLeaver(count), 'Otwórz kartę').click()
    await button(page, 'Podgląd konta').click()
    await page.locator('#list').click()
    await showCard(page, name)
    await choose(page, 'Opiekun klienta', 'Piotr Wrona')
    await sees(page, /Opiekun zmieniony/)
  }
  await openPanel()
  // What he enters next is his own again.
  const modes = page.getByRole('group', { name: 'Zarządzanie Dostępem' })
  await modes.getByRole('button', { name: 'Agent', pressed: true }).waitFor()
  // The sample office has somebody else who has left.
  await sees(page, 'Damian Kozera: konto wyłączone')
  expect(await page.getByText('Zenon Wolny: konto wyłączone').count()).toBe(0)
  // Whoever works for the whole office still does after a look at her own reports.
  await button(modes, 'Manager').click()
  await page.getByRole('tab', { name: 'Agenci' }).click()
  await page
    .getByRole('row', { name: /Marta Zielińska/ })
    .getByRole('button', { name: / zł/ })
    .click()
  await modes.getByRole('button', { name: 'Agent', pressed: true }).waitFor()
  await page.goBack()
  await modes.getByRole('button', { name: 'Manager', pressed: true }).waitFor()

  const his = await app.openAs('agent2')
  await his.locator('#list').click()
  await his.getByRole('strong').filter({ hasText: 'Bożena Kruk' }).waitFor()
  expect(await app.documents.find([hardDeadlinesCollection, 'oc'])).toMatchObject({
    ownerUid: await app.uidOf('agent2'),
  })
})

test('the owner founds an office; an address that is taken founds none', async () => {
  const page = await openTeam('owner')
  const officeCount = () => app.documents.count([organizationsCollection])
  const before = await officeCount()
  await page.getByRole('radio', { name: /Nowe Biuro/ }).check()
  await page.getByLabel('Nazwa Nowej Firmy').fill('Ind')
  await sendAccountForm(page, 'Ewa Szefowa', 'agent@kelvo.example')
  await sees(page, 'Adres e-mail jest już zajęty.')
  expect(await officeCount()).toBe(before)

  await sendAccountForm(page, 'Ewa Szefowa', 'ewa@kelvo.example')
  await sees(page, '(Rola: Manager Zespołu)')
  expect(await officeOf('ewa')).toMatchObject({ id: expect.stringMatching(/^biuro_/), ownerEmail: 'ewa@kelvo.example' })
})

test('the owner changes a role and deletes a profile, which shuts its login', async () => {
  const leaver = await app.addPerson('odchodzi', { orgId: (await profileOf('owner')).orgId })
  const page = await openTeam('owner')
  const row = page.getByRole('row', { name: /odchodzi@kelvo/ })
  await row.getByRole('combobox').click()
  await page.getByRole('option', { name: 'Manager Zespołu' }).click()
  await sees(page, 'Zmieniono uprawnienia użytkownika.')
  expect(await profileOf('odchodzi')).toMatchObject({ role: 'Manager Zespołu' })

  await row.getByRole('button', { name: 'Usuń użytkownika' }).click()
  await agree(page)
  await sees(page, 'Użytkownik został usunięty z bazy danych.')
  expect((await app.identify(leaver.token))?.standing).toBe('ended')
})

test('an adviser lets a colleague see his clients and takes that back', async () => {
  const adviser = await profileOf('agent2')
  const helper = await app.addPerson('Pomocnik', { orgId: adviser.orgId })
  const clientsSeen = async () =>
    (await app.documentsOf(helper)).count([leadsCollection], [where('agentUid', '==', adviser.id)])
  const page = await openSettings('agent2', 'Bezpieczeństwo')

  await page.getByLabel('Nadaj nowy dostęp').fill(' POMOCNIK@kelvo.example ')
  await page.keyboard.press('Enter')
  await button(page, 'Nadaj dostęp').click()
  await sees(page, 'Dostęp nadany: Pomocnik.')
  await expect.poll(clientsSeen, patiently).toBeGreaterThan(0)

  async function takeBack() {
    await page.getByRole('article', { name: 'Pomocnik' }).getByRole('button', { name: 'Odbierz dostęp' }).click()
    await agree(page)
  }
  const notice = page.getByText(/^Brak połączenia/)
  await page.context().setOffline(true)
  await notice.waitFor()
  await takeBack()
  await sees(page, /potrzebne jest połączenie/)
  await page.context().setOffline(false)
  await notice.waitFor({ state: 'detached' })
  await takeBack()
  await expect.poll(clientsSeen, patiently).toBe(0)
  expect(await page.getByText('Eksport danych biura').count()).toBe(0)
})

test("a manager's switches reach the office and its journal, and its export is a ZIP", async () => {
  const page = await openSettings('manager', 'Bezpieczeństwo')
  await flip(page, 'Funkcje AI w organizacji')
  await flip(page, 'Dyktafon')
  await agree(page)
  await page.getByRole('listitem').filter({ hasText: 'wyłączył funkcję AI "Dyktafon"' }).waitFor()

  await flip(page, 'Ochrona jest włączona')
  await button(page, 'Wyłącz ochronę').click()
  await sees(page, 'Ochrona danych klientów jest wyłączona.')
  await expect
    .poll(() => officeOf('manager'), patiently)
    .toMatchObject({ aiFunctions: { dyktafon: false }, ochronaDanychAgentow: false })

  await button(page, 'Przygotuj eksport').click()
  const [download] = await Promise.all([page.waitForEvent('download'), page.getByText('Pobierz ZIP').click()])
  const archive = unzipSync(await readFile(await download.path()))
  expect(strFromU8(archive['klienci.json'])).toContain('agent@kelvo.example')
})

test('personal choices, a new name and the consent to a support visit are stored', async () => {
  const page = await openSettings('agent', 'Personalizacja')
  await flip(page, 'Numer telefonu')
  await page.getByRole('tab', { name: 'Bezpieczeństwo' }).click()
  await button(page, 'Wpuść pomoc techniczną na 5 minut').click()
  await sees(page, /Dostęp otwarty — zostało 0[45]:/)
  await button(page, 'Zamknij dostęp teraz').click()
  await sees(page, 'Dostęp zamknięty')

  await page.getByRole('button', { name: /Centrum konta/ }).click()
  await page.getByLabel('Nazwa wyświetlana').fill('Anna Nowa')
  await page.keyboard.press('Enter')
  await sees(page, 'Nazwa użytkownika została zmieniona.')
  await expect
    .poll(() => profileOf('agent'), patiently)
    .toMatchObject({ name: 'Anna Nowa', rowPreferences: { showPhone: false, showNextMeeting: true } })
})
