// What holds for a client is what his adviser has set, whoever works on him.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import {
  hardDeadlinesCollection,
  leadPath,
  systemConfigPath,
  termsCataloguePath,
  termsProductPath,
  userPath,
} from '@/core/database/paths'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { TestPerson } from '@server/testing/startTestServer'
import { addDelegation } from '../support/addDelegation'
import { button, patiently } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
let adviser: TestPerson
const workers: Record<string, TestPerson> = {}

beforeAll(async () => {
  app = await startApp()
  const rowPreferences = { soldCategories: ['motor', 'property'] }
  adviser = await app.addPerson('jan', { name: 'Jan Lis', language: 'de', isLanguageChosen: true, rowPreferences })
  workers.assistant = await app.addPerson('ewa')
  workers.colleague = await app.addPerson('ola')
  workers.partner = await app.addPerson('piotr', { orgId: 'inne', ...contactsOf(adviser) })
  await app.documents.update(userPath(adviser.uid), contactsOf(workers.partner))
  workers.manager = await app.addPerson('marek', { role: 'Manager Zespołu' })
  await addDelegation(app, adviser, workers.assistant, { calendar: true, notes: true, clients: true, finance: true })

  for (const [who, { email }] of Object.entries(workers)) {
    const lent = ['colleague', 'partner'].includes(who) && { isSupportActive: true, supporterEmail: email }
    const policy = { id: 'zycie', insurer: 'Warta', product: 'Ochrona Życia', number: '770770', policyCategory: 'life' }
    // He lacks what his adviser sells besides, so "Priorytety" names him.
    const sold = { status: statusSprzedana, policies: [policy], createdAt: '2025-01-05T10:00:00Z', phone: '600700800' }
    await app.documents.set(leadPath(who), {
      ...clientOf(adviser),
      ...sold,
      ...lent,
      name: `Klient ${who}`,
      history: [],
    })
  }
  await app.documents.set(systemConfigPath(), { pilotSzkody: { wszyscy: true, pelny: false } })
  const terminZgloszeniaSzkody = { wpisy: [{ liczba: 14, jednostka: 'dni', cytat: 'W ciągu 14 dni.', strona: 5 }] }
  const entry = { id: 'owu', name: 'Ochrona Życia', company: 'Warta', segment: 'Życie', tresc: true }
  await app.documents.set(termsCataloguePath(), { produkty: [entry] })
  await app.documents.set(termsProductPath('owu'), entry)
  const verified = { formatWersja: 2, status: 'zweryfikowane', dane: { wspolne: { terminZgloszeniaSzkody } } }
  await app.documents.set(termsProductPath('owu', 'parametry', 'aktualne'), verified)
})
afterEach(() => app.closePages())
afterAll(() => app.close())

/** He may lend her clients, and she him. */
function contactsOf({ uid, email }: TestPerson) {
  const contact = { uid, email, name: email, accessLevel: 'support', addedAt: '2026-01-05' } as const
  return { externalContacts: [contact], contactUids: [uid] }
}

async function openClient(who: string): Promise<Page> {
  const page = await app.openAs(workers[who])
  if (who === 'assistant') {
    await page.getByRole('combobox').filter({ hasText: 'moje konto' }).click()
    await page.getByRole('option', { name: /jan/i }).click()
  }
  await showList(page, { ofOffice: who === 'manager' })
  return showCard(page, `Klient ${who}`)
}

test.each(['assistant', 'colleague', 'partner', 'manager'])('as %s', async (who) => {
  const page = await openClient(who)
  await button(page, 'Sprzedaż').click()
  const sale = page.getByRole('dialog')
  await button(sale, /Komunikacja/).waitFor()
  await page.keyboard.press('Escape')

  await button(page, 'Otwórz w portfelu').click()
  await page.getByRole('combobox', { name: 'Rodzaj polisy' }).click()
  expect(await page.getByRole('option').allTextContents()).toEqual([
    'Życie',
    'Komunikacja',
    'Dom i mieszkanie',
    'Inny rodzaj…',
  ])
  await page.keyboard.press('Escape')

  await button(page, `Wstaw Klient ${who}`).click()
  await button(page, 'Szkody i wypłaty').click()
  await button(page, 'Pomóż zgłosić szkodę').click()
  const help = page.getByRole('dialog', { name: 'Pomocnik zgłoszenia szkody' })
  await help.getByText('Przypomnij doradcy klienta').waitFor()
  await button(help, 'Dopisz zgłoszenie do Portfela').click()
  const deadlines = async () =>
    (await app.documents.list<HardDeadline>([hardDeadlinesCollection])).filter(({ leadId }) => leadId === who)
  await expect
    .poll(deadlines, patiently)
    .toMatchObject([
      { ownerUid: adviser.uid, ownerEmail: adviser.email, createdBy: workers[who].email, title: /^Schaden/ },
    ])
})
