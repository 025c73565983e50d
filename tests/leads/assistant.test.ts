// An assistant who works in her adviser's name, with his clients but without his finances.
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { leadsCollection } from '@/core/paths'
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

test("whom she adds or imports is the adviser's client, and a sale is refused before its form", async () => {
  const page = await openAdvisersList()
  await button(page, 'Nowy Klient').click()
  await page.getByRole('textbox', { name: /^Imię i Nazwisko/ }).fill('Zenon Dodany')
  await field(page, 'Telefon').fill('700100200')
  await button(page, 'Dodaj klienta').click()
  await button(page, 'Dane').waitFor()
  await page
    .locator('input[type=file]')
    .setInputFiles({ name: 'klienci.csv', mimeType: 'text/csv', buffer: Buffer.from('Imię;Telefon\nZofia Wczytana;') })

  for (const name of ['Zenon Dodany', 'Zofia Wczytana']) {
    await expect
      .poll(() => storedAs(name), patiently)
      .toMatchObject({ agentEmail: 'agent@kelvo.example', history: [{ user: 'assistant@kelvo.example' }] })
  }

  await showCard(page, 'Zenon Dodany')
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
