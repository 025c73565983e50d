import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { claimsCollection, leadsCollection, systemConfigPath } from '@/core/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { AiModel } from '@server/providers/contract'
import type { TestPerson } from '@server/testing/startTestServer'
import { button, field } from '../support/controls'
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
  await app.documents.add([leadsCollection], {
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
  await field(claim, 'Kwota').fill('1 500,50 zł')
  await button(claim, 'Dodaj').first().click()
  await claim.getByText('1500.50 PLN').waitFor()
  const [stored] = await app.documents.list<SprawaSzkody>([claimsCollection])
  expect(stored).toMatchObject({ status: 'wyplata', opis: '', towarzystwo: 'Warta', numerSzkodyTU: 'Z/12' })

  const other = await unfoldClaims(await showList(await app.openAs(manager), { ofOffice: true }), 'Anna L.***')
  await button(claimsCard(other), /^Szkoda osobowa · Warta/).click()
  await other.getByRole('dialog', { name: 'Szkoda osobowa' }).getByText('1500.50 PLN').waitFor()
  expect(await other.getByRole('dialog').textContent()).not.toMatch(/szpital|wypis|wyrost|Lipsk/i)
})
