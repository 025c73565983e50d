/*
 * Takes one described accident through the browser to three results: the sum a policy pays, a
 * claim stored under the insured person, and a dated reminder. The lead is written straight into
 * the database, the page then works on it, and the database is read back to check what the clicks
 * stored. The app is started once for the file, and its pages are closed after each test.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { hardDeadlinesCollection, leadPath, leadsCollection } from '@/core/database/paths'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { addDaysIso } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import { nextWorkingDayIso } from '@/core/time/workingDays'
import { button, choose, field, patiently } from '../support/controls'
import { clientOf, showCard, showList } from '../support/leadScreens'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp
beforeAll(async () => {
  app = await startApp({ demo: true })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

test('an event becomes a sum that the policies pay, an entry in the portfolio and a reminder', async () => {
  const agent = { uid: await app.uidOf('agent'), email: 'agent@kelvo.example' }
  const members = ['Aniela Testowa', 'Marek Testowy'].map((name, place) => ({ name, isMain: place === 0 }))
  const policy: Policy = {
    insurer: 'Zorza Życie',
    product: 'Moja polisa',
    number: 'ZZ/1',
    startDate: '2025-02-01',
    members,
  }
  const other: Policy = { insurer: 'Bez Terminu', product: 'Dom', number: 'BT/1', startDate: '2025-02-01' }
  const client = { ...clientOf(agent), orgId: 'biuro-lipowa', name: 'Aniela Testowa', phone: '600700800' }
  // The policy under test stands second, so taking the first away later moves it from index 1 to
  // 0. A write that went by the remembered position would miss it.
  const leadId = await app.documents.add([leadsCollection], { ...client, policies: [other, policy] })

  const page = await app.openAs('agent')
  await showCard(await showList(page), client.name)
  await page.getByRole('button', { name: /^Klientowi coś się stało/ }).click()
  const detector = page.getByRole('dialog')
  await field(detector, 'Co się stało? Powiedz albo napisz').fill('Wypadek na nartach, 4 dni w szpitalu')
  const result = detector.getByRole('region', { name: 'Zorza Życie Moja polisa' })
  await result.getByText('Nie mamy jeszcze OWU tego produktu').waitFor()

  // Meanwhile somebody else takes the first policy away.
  await app.documents.update(leadPath(leadId), { policies: [policy] })
  await result.getByRole('button', { name: /Wybierz produkt/ }).click()
  await choose(page, 'Produkt z biblioteki OWU', 'Ochrona Życia')
  await result.getByText('4 dni × 300 zł za dzień').waitFor()
  // 4 × 300 = 1200; the pattern takes the sum with or without a space after the thousands.
  await expect.poll(() => detector.innerText()).toMatch(/1\s?200\s?zł/)

  await button(result, 'Dopisz zgłoszenie do Portfela').click()
  const reportBy = nextWorkingDayIso(addDaysIso(warsawToday(), 14))
  await result.getByText(`Jest w Portfelu, przypomnę o zgłoszeniu do ${reportBy}`).waitFor()

  const stored = await app.documents.find<Lead>(leadPath(leadId))
  // An array in toMatchObject must also agree in length, so this fails if saving the claim brings
  // the removed policy back.
  expect(stored?.policies).toMatchObject([
    { number: 'ZZ/1', owu: { produktId: 'zorza-ochrona-zycia', wersja: { dataOd: '2024-03-01' } } },
  ])
  expect(stored?.policies?.[0].members).toMatchObject([
    { name: client.name, claims: [{ type: 'Pobyt w szpitalu', zglosDo: reportBy, opis: '' }] },
    { name: 'Marek Testowy' },
  ])
  const reminders = () => app.documents.list<HardDeadline>([hardDeadlinesCollection])
  // The collection holds reminders of all leads, hence the filter, and the entry may arrive later
  // than the message on the page, hence the poll.
  await expect
    .poll(async () => (await reminders()).filter((one) => one.leadId === leadId), patiently)
    .toMatchObject([
      {
        title: 'Zgłosić świadczenie: Aniela Testowa (Zorza Życie)',
        date: reportBy,
        ownerUid: agent.uid,
        kind: 'szkoda',
      },
    ])

  // Her husband was hurt too.
  await choose(page, 'Komu', 'Marek Testowy')
  // The claim just entered for Aniela must not block one for Marek: choosing him brings the button
  // back.
  await button(result, 'Dopisz zgłoszenie do Portfela').waitFor()
})
