import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { msPerDay } from '@/core/time/days'
import { type Path, where } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import * as paths from '@/core/database/paths'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import { readFirstSheet } from '@/platform/spreadsheet'
import { readPdfPages } from '@server/jobs/termsIndexer/readPdfPages'
import { NotConfigured } from '@server/providers/contract'
import type { TestPerson } from '@server/testing/startTestServer'
import { choose } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
let agent: TestPerson, helper: TestPerson, manager: TestPerson

beforeAll(async () => {
  app = await startApp()
  agent = await app.addPerson('joanna', { name: 'Joanna Malinowska' })
  helper = await app.addPerson('piotr', { name: 'Piotr Nowak' })
  manager = await app.addPerson('marta', { name: 'Marta Zielińska', role: 'Manager Zespołu' })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).filter({ visible: true })
const row = (page: Page, name: string) => page.getByRole('strong').filter({ hasText: name })
const stored = (id: string) => app.documents.find<LoadedLead>(paths.leadPath(id))
const ofClient = (collection: Path, id: string) => app.documents.list(collection, [where('leadId', '==', id)])

/** The client's first name is his id. */
function addClient(id: string, fields: LeadFields = {}, owner = agent) {
  const history = [makeHistoryEntry('note', 'Pyta o polisę dla córki 👧', owner.email)]
  const lead = { ...clientOf(owner), name: `${id} Łoś`, email: 'Los@Poczta.pl', history }
  return app.documents.set(paths.leadPath(id), { ...lead, ...fields })
}

async function openList(person: TestPerson) {
  return showList(await app.openAs(person), { ofOffice: person === manager })
}

async function openCard(page: Page, name: string) {
  await showCard(page, name)
  await page.locator('article').getByRole('button', { name: 'Zarządzanie', exact: true }).click()
  return page
}

async function lend(name: string) {
  await addClient(name)
  const page = await openCard(await openList(agent), name)
  await button(page, /poproś o wsparcie/i).click()
  await choose(page, 'Wybierz agenta do wsparcia', 'Piotr Nowak')
  await page.getByRole('radio', { name: '7 dni (urlop)' }).check()
  await button(page, 'POPROŚ O POMOC').click()
  await page.getByText('Dostęp na 7 dni (urlop) został nadany partnerowi.').waitFor()
  return page
}

async function download(page: Page, buttonName: string) {
  const downloading = page.waitForEvent('download')
  await button(page, buttonName).click()
  const file = await downloading
  return { name: file.suggestedFilename(), bytes: readFileSync(await file.path()) }
}

test.each([
  ['Alina', 'helper', 'Piotr Nowak'],
  ['Aniela', 'owner', 'Joanna Malinowska'],
])('the helper sees %s until the %s ends the loan', async (name, ender, enderName) => {
  const helperPage = await openList(helper)
  const ownerPage = await lend(name)
  await openCard(helperPage, name)

  const page = ender === 'helper' ? helperPage : ownerPage
  await button(page, /zakończ wsparcie/i).click()
  await page.getByRole('textbox', { name: 'Podsumowanie wsparcia' }).fill('Oferta wysłana')
  await button(page, 'ZATWIERDŹ I ZAKOŃCZ').click()
  await page.getByText('Dostęp został odebrany.').waitFor()

  await row(helperPage, name).waitFor({ state: 'detached' })
  await expect((await app.documentsOf(helper)).find(paths.leadPath(name))).rejects.toThrow('permission-denied')
  expect((await stored(name))?.history.at(-1)?.content).toBe(
    `WSPARCIE ZAKOŃCZONE przez ${enderName}. Podsumowanie: Oferta wysłana`,
  )
  await expect.poll(() => ofClient([paths.leadLoansCollection], name)).toEqual([])
})

test('a loan that runs out takes the client back and asks the helper for his note', async () => {
  await lend('Beata')
  const page = await openList(helper)
  await row(page, 'Beata').waitFor()

  await app.jobs.runTimed(new Date(Date.now() + 8 * msPerDay))
  const form = page.getByRole('dialog', { name: 'Czas wsparcia minął' })
  await form.getByRole('textbox').fill('ok  ')
  expect(await button(page, 'ZAPISZ NOTATKĘ').isDisabled()).toBe(true)
  await form.getByRole('textbox').fill('Umówiona na maj')
  await button(page, 'ZAPISZ NOTATKĘ').click()
  await page.getByText('Notatka zapisana w historii klienta.').waitFor()

  await form.waitFor({ state: 'detached' })
  await row(page, 'Beata').waitFor({ state: 'detached' })
  expect((await stored('Beata'))?.history.at(-1)?.content).toContain('Umówiona na maj')
})

test('a manager registers a consent under the real name, and forgetting leaves nothing of it', async () => {
  await addClient('Celina')
  await app.files.save('documents/biuro/Celina/1_dowod.pdf', Buffer.from('x'))
  const page = await openCard(await openList(manager), 'Celina')

  await button(page, 'Zarejestruj zgodę').click()
  await choose(page, 'Wzór zgody', 'Odpowiedź e-mailem')
  await choose(page, 'Wzór zgody', 'Własna treść')
  expect(await button(page, 'Zapisz zgodę').isDisabled()).toBe(true)
  await page.getByRole('textbox', { name: 'Treść zgody' }).fill(' Zgoda na ofertę ')
  await button(page, 'Zapisz zgodę').click()
  await page.getByText(/Zarejestrowano 1 zgodę/).waitFor()
  expect(await ofClient([paths.consentsCollection], 'Celina')).toMatchObject([
    { leadName: 'Celina Łoś', email: 'los@poczta.pl', channel: 'email', content: 'Zgoda na ofertę' },
  ])
  await expect.poll(() => ofClient([paths.auditLogsCollection], 'Celina')).toHaveLength(1)

  await button(page, 'Prawo do bycia zapomnianym').click()
  await page.getByPlaceholder('USUWAM').fill('usuń')
  expect(await button(page, 'Usuń dane na zawsze').isDisabled()).toBe(true)
  await page.getByPlaceholder('USUWAM').fill(' usuwam ')
  await button(page, 'Usuń dane na zawsze').click()
  await page.getByText('Dane klienta zostały usunięte.').waitFor()

  await row(page, 'Celina').waitFor({ state: 'detached' })
  for (const name of [
    paths.leadsCollection,
    paths.leadIndexCollection,
    paths.consentsCollection,
    paths.auditLogsCollection,
  ]) {
    expect(JSON.stringify(await app.documents.list([name], []))).not.toContain('Celina Łoś')
  }
  expect(await app.files.list('documents/biuro/Celina/')).toEqual([])
})

test("a client's data come as a PDF, the agent's own clients as a spreadsheet; without an office he forgets them himself", async () => {
  const owner = await app.addPerson('exporter', { orgId: 'ind_exporter' })
  await addClient('Danuta', { amount: 120, message: '=1+1' }, owner)
  await addClient('Pożyczona', { isSupportActive: true, supporterEmail: owner.email })
  const page = await openCard(await openList(owner), 'Danuta')

  const pdf = await download(page, 'Eksportuj dane klienta')
  expect(pdf.name).toBe('rodo_eksport_Danuta_Los.pdf')
  const [{ content }] = await readPdfPages(pdf.bytes)
  expect(content).toMatch(/nazwa: Danuta Łoś .*Pyta o polisę dla córki/s)

  await button(page, 'Prawo do bycia zapomnianym').waitFor()

  await button(page, /Centrum konta/).click()
  const backup = await download(page, 'Pobierz .XLSX')
  const [titles, ...rows] = await readFirstSheet(new Blob([backup.bytes]))
  expect(titles.slice(15)).toContain('Numer polisy')
  expect(rows).toMatchObject(
    [{ 0: 'Danuta Łoś', 8: 'Ręcznie', 10: '120', 12: '=1+1', 13: 'Pyta o polisę dla córki 👧' }].map((cells) =>
      expect.objectContaining(cells),
    ),
  )
})

test('research says when no service is set up; with one, its report is shown and kept, and a number is judged', async () => {
  await addClient('Edyta')
  const page = await openCard(await openList(agent), 'Edyta')
  const lab = page.getByRole('dialog', { name: 'Laboratorium KELVO V3' })
  vi.spyOn(app.providers.ai, 'generate').mockRejectedValueOnce(new NotConfigured())

  await button(page, /Detektyw OSINT/).click()
  await lab.getByText('Ta funkcja nie jest skonfigurowana na tym serwerze.').waitFor()
  expect((await stored('Edyta'))?.osintReport).toBeUndefined()
  await page.keyboard.press('Escape')

  await button(page, /Detektyw OSINT/).press('Enter')
  await lab.getByText('Zapytaj o ubezpieczenie lokalu').waitFor()
  expect(await lab.getByRole('link').getAttribute('href')).toBe('https://rogalik.example/')
  expect((await stored('Edyta'))?.osintReport).toMatchObject({ score: 72, author: 'Joanna Malinowska' })
  await page.keyboard.press('Escape')

  await button(page, 'Ustawienia i pomoc').click()
  await page.locator('#settings').click()
  await page.getByRole('tab', { name: 'Bezpieczeństwo' }).click()
  await page.getByRole('textbox', { name: 'Numer telefonu' }).fill('601 234 567')
  await page.keyboard.press('Enter')
  await page.getByText('Ryzyko: 7/10').waitFor()
})
