import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { msPerDay } from '@/core/time/days'
import { leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { TestPerson } from '@server/testing/startTestServer'
import { button, field, patiently } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
let agent: TestPerson

beforeAll(async () => {
  app = await startApp()
  agent = await app.addPerson('joanna', { name: 'Joanna Malinowska' })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

test('an agent enters his page of reviews, asks a content client, and sees that he opened the link', async () => {
  const soldAt = new Date(Date.now() - 5 * msPerDay).toISOString()
  const client = { name: 'Ola Nowak', email: 'ola@poczta.pl', soldAt }
  await app.documents.set(leadPath('ola'), { ...clientOf(agent), deleted: false, ...client })

  const page = await app.openAs(agent)
  page.setDefaultTimeout(12_000)
  await showCard(await showList(page), 'Ola Nowak')
  await button(page, 'Zgodził się').click()
  await button(page, 'Poproś o opinię').click()
  await button(page, 'Przejdź do ustawień').click()
  const address = field(page, 'Link do Twoich opinii Google')
  await address.fill('http://g.page/r/joanna')
  await page.getByText('To nie wygląda na link Google.').waitFor()
  await address.fill('https://g.page/r/joanna/review')
  await page.getByAltText('Kod QR do opinii Google').waitFor()
  await button(page.locator('#ustawienia-opinie-google'), 'Zapisz ustawienia opinii').click()

  await app.documents.update(leadPath('ola'), { status: statusSprzedana })
  await page.locator('#dashboard').click()
  await button(page, /^Opinie Google/).click()
  await button(page, 'Poproś').click()
  await button(page, 'Wyślij prośbę').click()
  await page.getByText('Prośba wysłana e-mailem.').waitFor()
  await page.keyboard.press('Escape')
  await expect.poll(() => button(page, 'Poproś').count()).toBe(0)

  const mail = (await app.outbox()).find(({ to }) => to === 'ola@poczta.pl')
  const link = /\/o\/\w{8}/.exec(JSON.stringify(mail))?.[0]
  await fetch(`${app.url}${link}`, { redirect: 'manual' })
  await expect
    .poll(async () => (await app.documents.find<LeadFields>(leadPath('ola')))?.prosbaOpinia?.klik, patiently)
    .toBeTruthy()
  await app.documents.update(leadPath('ola'), { status: 'Kontakt' })
  await showCard(await showList(page), 'Ola Nowak')
  await page.getByText('Klient kliknął link').waitFor()
})
