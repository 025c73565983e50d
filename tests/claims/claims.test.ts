import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { nowaSprawa } from '@/core/claims/caseRecord'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import {
  claimPath,
  claimsCollection,
  hardDeadlinesCollection,
  leadPath,
  systemConfigPath,
  termsCataloguePath,
  termsProductPath,
} from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { Lead } from '@/core/records/lead'
import { addDaysIso } from '@/core/time/days'
import { dzisIso, warsawToday } from '@/core/time/today'
import { nextWorkingDayIso } from '@/core/time/workingDays'
import type { AiModel } from '@server/providers/contract'
import type { TestPerson } from '@server/testing/startTestServer'
import { button, choose, field } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
let agent: TestPerson, manager: TestPerson
let prompt = ''

const ai: AiModel = {
  async generate({ contents: [{ text }] }) {
    prompt = text
    return { text: JSON.stringify({ rodzaj: 'zdrowie_szpital', polisy: [] }), sources: [] }
  },
  readImages: async () => '',
}

beforeAll(async () => {
  app = await startApp({ providers: { ai } })
  agent = await app.addPerson('agent')
  manager = await app.addPerson('manager', { role: 'Manager Zespołu' })
  await app.documents.set(systemConfigPath(), { pilotSzkody: { wszyscy: true, pelny: true } })
  await app.documents.set(leadPath('anna'), {
    ...clientOf(agent),
    name: 'Anna Lipska',
    policies: [{ id: 'zycie', insurer: 'Warta', product: 'Ochrona Życia', number: '77', policyCategory: 'life' }],
  })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const claimsCard = (page: Page) => page.getByTestId('szkody-karta')

async function unfoldClaims(page: Page, name = 'Anna Lipska'): Promise<Page> {
  await showCard(page, name)
  await button(claimsCard(page), /^Szkody i świadczenia/).click()
  return page
}

test('a stay in hospital goes from the wizard to its payout, and only the agent learns what it was', async () => {
  const page = await unfoldClaims(await showList(await app.openAs(agent)))
  await button(claimsCard(page), 'Zgłoś szkodę').click()

  const wizard = page.getByRole('dialog', { name: 'Zgłoszenie szkody lub świadczenia' })
  await field(wizard, 'Co się stało (powiedz albo napisz)').fill('Annę Lipską operowano na wyrostek')
  await button(wizard, 'Dalej').click()
  await wizard.getByText('[osoba] [osoba] operowano na wyrostek').waitFor()
  expect(prompt).not.toContain('Lipsk')
  const whoReads = wizard.getByText(/przeczytają go też menadżer/)
  expect(await whoReads.count()).toBe(0)
  await choose(page, 'Rodzaj szkody', 'Firma')
  await whoReads.waitFor()
  await choose(page, 'Rodzaj szkody', 'Pobyt w szpitalu lub operacja')
  await wizard.getByRole('checkbox', { name: 'Ochrona Życia' }).check()
  await button(wizard, 'Dalej').click()
  await button(wizard, 'Agent jednego towarzystwa').click()
  await button(wizard, 'Warta').click()
  await wizard.getByText('Agent towarzystwa, które płaci · Warta').waitFor()
  await wizard.getByRole('checkbox', { name: /^Klient wyraził zgodę/ }).check()
  await field(wizard, 'Dni w szpitalu (jeśli dotyczy)').fill('3')
  await button(wizard, 'Dalej').click()
  await button(wizard, 'Zapisz sprawę').click()

  const claim = page.getByRole('dialog', { name: 'Pobyt w szpitalu lub operacja' })
  await expect.poll(() => field(claim, 'Opis zdarzenia').inputValue()).toBe('Annę Lipską operowano na wyrostek')
  await field(claim, 'Rozpoznanie lub zabieg').fill('Usunięcie wyrostka')
  await field(claim, 'Numer zgłoszenia w towarzystwie').fill('Z/12')
  await claim.getByRole('button', { name: 'Zapisz', exact: true }).first().click()
  await claim.getByText('Wypłata w 30 dni od zgłoszenia').waitFor()
  expect(await field(claim, 'Rozpoznanie lub zabieg').inputValue(), 'what was being typed').toBe('Usunięcie wyrostka')

  await claim
    .locator('input[type=file]')
    .last()
    .setInputFiles({ name: 'wypis.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4\n%%EOF') })
  await claim.getByText('wypis.pdf').waitFor()

  // The phone loses its connection while a photo is on its way.
  await page.route('**/files/stored?*', (route) => route.abort())
  const buffer = Buffer.from('\xff\xd8\xff', 'latin1')
  await claim.locator('input[type=file]').first().setInputFiles({ name: 'rower.jpg', mimeType: 'image/jpeg', buffer })
  await claim.getByText('Nie wysłano pliku: rower.jpg').waitFor()
  await page.unroute('**/files/stored?*')
  await button(claim, 'Spróbuj ponownie').click()
  await claim.getByText('rower.jpg', { exact: true }).waitFor()

  // Safari opens a window only during the press itself.
  await page.evaluate(() => {
    const { open } = window
    window.open = (...to) => (window.event ? open(...to) : null)
  })
  const photo = claim.getByRole('listitem').filter({ hasText: 'rower.jpg' })
  const [tab] = await Promise.all([page.waitForEvent('popup'), button(photo, 'Otwórz').click()])
  await tab.waitForURL(/rower\.jpg$/)
  await tab.close()

  await field(claim, 'Kwota').fill('0')
  expect(await button(claim, 'Dodaj').first().isDisabled(), 'nothing was paid').toBe(true)
  await field(claim, 'Kwota').fill('1 500,50 zł')
  await button(claim, 'Dodaj').first().click()
  await claim.getByText('1 500,50 PLN').waitFor()
  const [stored] = await app.documents.list<SprawaSzkody>([claimsCollection])
  expect(stored).toMatchObject({ status: 'wyplata', opis: '', towarzystwo: 'Warta', numerSzkodyTU: 'Z/12' })

  const other = await unfoldClaims(await showList(await app.openAs(manager), { ofOffice: true }), 'Anna L.***')
  await button(claimsCard(other), /^Szkoda osobowa · Warta/).click()
  await other.getByRole('dialog', { name: 'Szkoda osobowa' }).getByText('1 500,50 PLN').waitFor()
  expect(await other.getByRole('dialog').textContent()).not.toMatch(/szpital|wypis|wyrost|Lipsk/i)

  await button(claim, 'Zamknij sprawę').click()
  await button(page.getByRole('alertdialog'), 'Tak').click()
  await claim.getByText('Sprawa zamknięta, terminy wyłączone.').waitFor()
})

test('a claim that is filed while the client’s window is open comes into its list', async () => {
  const policies = [{ id: 'dom', insurer: 'Warta', product: 'Dom', number: '78', policyCategory: 'property' }]
  await app.documents.set(leadPath('jan'), { ...clientOf(agent), name: 'Jan Lis', status: statusSprzedana, policies })
  const page = await app.openAs(agent)
  await page.locator('#portfolio').click()
  await page.getByText('Jan Lis', { exact: true }).click()
  await page.getByText('Z tej polisy nie ma jeszcze zgłoszonych szkód ani świadczeń.').waitFor()

  const claim = nowaSprawa(
    { user: agent },
    { id: 'jan', orgId: 'biuro', name: 'Jan Lis' },
    { rodzaj: 'mieszkanie_dom', dataZdarzenia: dzisIso(), polisy: [{ polisaId: 'dom', wybrana: true }] },
  )
  await app.documents.set(claimPath('filed'), claim)
  await page.getByText('Mieszkanie i dom').last().waitFor()
})

test('with only the help open, a claim is reported with what the terms say, and stays with the policy', async () => {
  await app.documents.set(systemConfigPath(), { pilotSzkody: { wszyscy: true, pelny: false } })
  await app.documents.update(leadPath('anna'), { status: statusSprzedana })
  const quote = 'Wniosek składa się w ciągu 14 dni od zdarzenia.'
  const terminZgloszeniaSzkody = { wpisy: [{ liczba: 14, jednostka: 'dni', cytat: quote, strona: 5 }] }
  const entry = { id: 'owu', name: 'Ochrona Życia', company: 'Warta', segment: 'Życie', tresc: true }
  await app.documents.set(termsCataloguePath(), { produkty: [entry] })
  await app.documents.set(termsProductPath('owu'), { ...entry, owu_url: 'https://tu.example/owu.pdf' })
  const verified = { formatWersja: 2, status: 'zweryfikowane', dane: { wspolne: { terminZgloszeniaSzkody } } }
  await app.documents.set(termsProductPath('owu', 'parametry', 'aktualne'), verified)

  const page = await app.openAs(agent)
  await page.locator('#portfolio').click()
  await page.getByText('Anna Lipska', { exact: true }).click()
  await button(page, 'Wstaw Anna Lipska').click()
  await button(page, 'Szkody i wypłaty').click()
  await button(page, 'Pomóż zgłosić szkodę').click()

  const help = page.getByRole('dialog', { name: 'Pomocnik zgłoszenia szkody' })
  await help.getByText(quote).waitFor()
  expect(await help.getByRole('link', { name: 'str. 5' }).getAttribute('href')).toBe(
    'https://tu.example/owu.pdf#page=5',
  )
  await button(help, 'Pobyt w szpitalu lub operacja').click()
  await field(help, 'Co się stało (krótko, do formularza towarzystwa)').fill('Operacja wyrostka')
  await help.getByText('Opis zdarzenia: Operacja wyrostka').waitFor()
  await button(help, 'Dopisz zgłoszenie do Portfela').click()

  const reportBy = nextWorkingDayIso(addDaysIso(warsawToday(), 14))
  await page.getByText(`Zgłoś do ${reportBy}`).waitFor()
  await field(page, 'Numer szkody').fill('Z/44')
  await button(page, 'ZAPISZ ZMIANY').click()
  await page.getByText('Klient zapisany!').waitFor()

  const stored = await app.documents.find<Lead>(leadPath('anna'))
  expect(stored?.policies?.[0].members).toMatchObject([
    {
      claims: [{ type: 'Pobyt w szpitalu lub operacja', opis: '', numerSzkody: 'Z/44', dataZgloszenia: warsawToday() }],
    },
  ])
  expect(await app.documents.list<HardDeadline>([hardDeadlinesCollection])).toContainEqual(
    expect.objectContaining({ date: reportBy, notes: quote, kind: 'szkoda', leadName: 'Anna Lipska' }),
  )
})
