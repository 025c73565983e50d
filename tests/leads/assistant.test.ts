// An assistant who works in her adviser's name, with his clients but without his finances.
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { hasExchangeId } from '@/core/leads/marketLeads'
import { delegationDocId, delegationsCollection, leadsCollection } from '@/core/database/paths'
import type { LoadedLead } from '@/core/records/lead'
import { button, field, patiently } from '../support/controls'
import { showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 20 })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function openAdvisersList() {
  const page = await app.openAs('assistant')
  await page.getByRole('combobox').filter({ hasText: 'moje konto' }).click()
  await page.getByRole('option', { name: /Joanna Malinowska/ }).click()
  await button(page, 'Wróć do siebie').waitFor()
  return showList(page)
}

async function storedAs(name: string) {
  const owner = where('agentUid', '==', await app.uidOf('agent'))
  return (await app.documents.list<LoadedLead>([leadsCollection], [owner])).find((lead) => lead.name === name)
}

async function nameWithTask() {
  const owner = where('agentUid', '==', await app.uidOf('agent'))
  const leads = await app.documents.list<LoadedLead>([leadsCollection], [owner])
  return leads.find(({ id, meetings }) => !hasExchangeId(id) && meetings.some(({ completed }) => !completed))!.name!
}

test("whom she adds or imports is the adviser's client, and a sale is refused before its form", async () => {
  const page = await openAdvisersList()
  await button(page, 'Nowy Klient').click()
  await page.getByRole('textbox', { name: /^Imię i Nazwisko/ }).fill('Zenon Dodany')
  await field(page, 'Telefon').fill('700100200')
  page.once('dialog', (question) => question.accept())
  await page.reload()
  await button(page, 'Dodaj klienta').click()
  await button(page, 'Dane').waitFor()
  await page.locator('main header input[type=file]').setInputFiles({
    name: 'klienci.csv',
    mimeType: 'text/csv',
    buffer: Buffer.from('Imię i nazwisko;Telefon\nZofia Wczytana;'),
  })

  for (const name of ['Zenon Dodany', 'Zofia Wczytana']) {
    await expect
      .poll(() => storedAs(name), patiently)
      .toMatchObject({ agentEmail: 'agent@kelvo.example', history: [{ user: 'assistant@kelvo.example' }] })
  }

  await page.getByRole('article', { name: 'Karta klienta: Zenon Dodany' }).waitFor()
  await button(page, 'Sprzedaż').click()
  await page.getByText('Sprzedaż i kwoty są poza Twoim dostępem.').waitFor()
  expect(await page.getByRole('dialog').count()).toBe(0)
})

test('the board shows her no amounts, and lets her correct a client', async () => {
  const page = await openAdvisersList()
  await button(page, 'Lejek sprzedaży').click()
  const card = page.getByRole('article').first()
  const name = (await card.getAttribute('aria-label'))!
  expect(await page.getByRole('main').textContent()).not.toContain('PLN')

  const { amount } = (await storedAs(name))!
  await card.getByRole('strong').click()
  await button(page, 'Edytuj dane klienta').click()
  await field(page, 'Adres').fill('ul. Nowa 1')
  await button(page, 'Zapisz zmiany').click()
  await expect.poll(() => storedAs(name), patiently).toMatchObject({ address: 'ul. Nowa 1', amount })
})

test('she may export his ticked clients but not archive them, and they stay behind with him', async () => {
  const page = await openAdvisersList()
  await page.getByRole('checkbox', { name: 'Zaznacz' }).first().check()
  await button(page, 'Eksportuj (1)').waitFor()
  expect(await button(page, 'Archiwizuj (1)').count()).toBe(0)

  await button(page, 'Wróć do siebie').click()
  await button(page, 'Zaznacz').waitFor()
  expect(await button(page, 'Eksportuj (1)').count()).toBe(0)
})

test("a label that she makes for his client is the adviser's, and he sees it", async () => {
  const page = await openAdvisersList()
  await page.getByTitle('Etykiety').first().click()
  await button(page, 'Nowa etykieta').click()
  await page.getByPlaceholder('Nazwa etykiety...').fill('W marcu')
  await page.keyboard.press('Enter')
  await page.getByRole('checkbox', { name: 'W marcu' }).click()

  const advisers = await showList(await app.openAs('agent'))
  await advisers.getByRole('main').getByText('W marcu').first().waitFor()
})

test('a client whom she is typing when he ends her access does not become hers', async () => {
  const page = await openAdvisersList()
  await button(page, 'Nowy Klient').click()
  await page.getByRole('textbox', { name: /^Imię i Nazwisko/ }).fill('Wiktor Halny')
  await field(page, 'Telefon').fill('604400401')
  const id = delegationDocId(await app.uidOf('agent'), await app.uidOf('assistant'))
  await app.documents.update([delegationsCollection, id], { status: 'revoked' })
  await page.getByText('Skończył się Twój dostęp').waitFor()
  await button(page, 'Dodaj klienta').click()
  await page.getByText('Brak zgody na dane klientów u tej osoby.').waitFor()

  await app.documents.update([delegationsCollection, id], { status: 'active' })
  await button(page, 'Dodaj klienta').click()
  await expect.poll(() => storedAs('Wiktor Halny'), patiently).toMatchObject({ agentEmail: 'agent@kelvo.example' })
})

test('with the calendar alone she is offered its tasks, a plain note, and nothing that would be refused', async () => {
  const id = delegationDocId(await app.uidOf('agent'), await app.uidOf('assistant'))
  const scope = { calendar: true, notes: false, clients: false, finance: false }
  await app.documents.update([delegationsCollection, id], { scope })
  const page = await openAdvisersList()
  expect(await button(page, 'Nowy Klient').count()).toBe(0)
  await showCard(page, await nameWithTask())
  const card = page.getByRole('article')

  for (const name of ['Zapisz notatkę', 'Zaplanuj', 'ZROBIONE']) await button(card, name).waitFor()
  expect(await card.locator('textarea:enabled').count(), 'the note alone').toBe(1)
  const refused = /Edytuj|Usuń|Dodaj dokument|OSINT|W obsłudze|Stwórz Profil/
  expect(await card.getByRole('button', { name: refused }).allTextContents()).toEqual([])
})

test('when he ends her access while she writes about his client, she gets her words back', async () => {
  const page = await openAdvisersList()
  const name = await nameWithTask()
  await showCard(page, name)
  await page.getByPlaceholder('Napisz lub nagraj notatkę...').fill('Oddzwonić w spra')
  const id = delegationDocId(await app.uidOf('agent'), await app.uidOf('assistant'))
  await app.documents.update([delegationsCollection, id], { status: 'revoked' })
  const givenBack = page.getByRole('dialog', { name: 'Tego nie udało się zapisać' })
  await givenBack.getByText('Oddzwonić w spra').waitFor()
  await givenBack.getByRole('heading', { name }).waitFor()
})
