// The briefing before a meeting and the coach in the morning, with a model that answers, babbles or is not there.
import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadsCollection, organizationPath } from '@/core/database/paths'
import { dzisIso } from '@/core/time/today'
import { type AiModel, NotConfigured } from '@server/providers/contract'
import { standIns } from '@server/providers/standIns'
import type { TestPerson } from '@server/testing/startTestServer'
import { desktop } from '../support/browser'
import { startApp, type TestApp } from '../support/startApp'

const now = new Date('2026-09-16T08:00+02:00')
const today = dzisIso(now)
const companyName = 'Studio "Kreska" s.c.'
const olderNote = 'Jan Sobol oddzwoni, gdy wspólnik wyjdzie ze szpitala'

let app: TestApp
let prompts: string[]
let generate: AiModel['generate']

const canned = standIns.ai!.generate
const says = (text: string) => async () => ({ text, sources: [] })
const notConfigured = () => Promise.reject(new NotConfigured())

const ai: AiModel = {
  generate(request) {
    prompts.push(request.contents[0].text)
    return generate(request)
  },
  readImages: async () => '',
}

beforeAll(async () => {
  app = await startApp({ providers: { ai } })
  await app.documents.set(organizationPath('bez-ai'), { name: 'Biuro bez AI', aiEnabled: false })
})
beforeEach(() => {
  prompts = []
  generate = canned
})
afterEach(() => app.closePages())
afterAll(() => app.close())

async function agentWithClient(name: string, orgId = 'biuro'): Promise<TestPerson> {
  const agent = await app.addPerson(name, { orgId, demoSeeded: true, hologramGuideOptOut: true })
  await app.documents.add([leadsCollection], {
    name: 'Jan Sobol',
    clientType: 'Instytucja',
    companyName,
    status: 'Kontakt',
    createdAt: now.toISOString(),
    agentUid: agent.uid,
    agentEmail: agent.email,
    orgId,
    history: [olderNote, 'Pyta o grupówkę'].map((note) => ({
      ...makeHistoryEntry('note', note, agent.email),
      date: now.toISOString(),
    })),
    meetings: [{ id: 'm1', date: today, time: '', topic: 'Spotkanie', user: agent.email }],
  })
  return agent
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first().click()
const briefingOf = (page: Page) => page.getByRole('dialog', { name: 'Briefing przed spotkaniem' })
const coachOf = (page: Page) => page.getByRole('dialog', { name: 'Poranny Briefing Portfela' })
const shownKey = ({ uid }: TestPerson) => `kelvo_coach_shown_${uid}_${today}`
const untilStored = (page: Page, key: string) => page.waitForFunction((name) => localStorage.getItem(name), key)
const storedKeys = (page: Page) => page.evaluate(() => Object.keys(localStorage))

async function openCalendar(agent: TestPerson): Promise<Page> {
  const page = await app.openAs(agent, desktop, { now })
  await page.getByRole('navigation').getByRole('button', { name: 'Kalendarz' }).first().click()
  return page
}

const openBriefing = (page: Page) => page.getByTitle('Briefing przed spotkaniem').click()

async function openCoach(page: Page): Promise<void> {
  await press(page, 'Narzędzia')
  await press(page, 'Analiza Bazy Klientów')
}

test('a briefing names the company that the model never saw, is kept, and goes with the session', async () => {
  generate = says('{"trainer_assessment": "[[FIRMA_1]] czeka na liczby.", "talking_points": ["Grupówka"]}')
  const page = await openCalendar(await agentWithClient('anna'))
  await openBriefing(page)
  await briefingOf(page).getByText(`${companyName} czeka na liczby.`).waitFor()
  await briefingOf(page).getByText('8/10 · Gorący').waitFor()
  expect(prompts[0]).toMatch(/CZĘŚĆ 12:.*\[\[OSOBA_1]] oddzwoni, gdy wspólnik/s)
  expect(prompts[0]).not.toMatch(/Sobol|Kreska|ze szpitala/)

  await press(page, 'Rozwiń pełną analizę')
  await press(page, 'Rozumiem, jadę')
  await openBriefing(page)
  await briefingOf(page).getByRole('listitem').getByText('Grupówka').waitFor()
  expect(prompts).toHaveLength(1)

  generate = canned
  await press(page, 'Odśwież')
  await briefingOf(page).getByText('Jan Sobol pyta o szczegóły').waitFor()
  await press(page, 'Rozumiem, jadę')
  const ofMeeting = expect.stringMatching(/^kelvo_briefing_.+_m1$/)
  expect(await storedKeys(page)).toContainEqual(ofMeeting)
  await Promise.all([page.waitForEvent('load'), press(page, 'Wyloguj się')])
  expect(await storedKeys(page)).not.toContainEqual(ofMeeting)
})

test('a briefing that failed says why, and the next opening asks again', async () => {
  const page = await openCalendar(await agentWithClient('beata'))
  for (const [model, sentence] of [
    [says('{"trainer_assessment": "Urwane'), 'Nie udało się wygenerować briefingu.'],
    [notConfigured, 'Ta funkcja nie jest skonfigurowana na tym serwerze.'],
    [canned, 'Cel spotkania'],
  ] as const) {
    generate = model
    await openBriefing(page)
    await briefingOf(page).getByText(sentence).waitFor()
    await press(page, 'Rozumiem, jadę')
  }
})

test('the coach waits for the morning briefing, opens by itself and leads to the card', async () => {
  const agent = await agentWithClient('celina')
  const page = await app.openAs(agent, desktop, { now, storage: { [shownKey(agent)]: null, lastBriefingDate: null } })
  await untilStored(page, `kelvo_coach_${agent.uid}_${today}`)
  expect(await storedKeys(page)).not.toContain(shownKey(agent))
  await press(page, 'Zaczynajmy!')

  await coachOf(page)
    .getByRole('button', { name: /Jan Sobol.*8\/10/ })
    .waitFor()
  expect(await storedKeys(page)).toContain(shownKey(agent))
  expect(prompts).toEqual([expect.stringContaining('[[OSOBA_1]] oddzwoni, gdy wspólnik')])
  await press(page, 'Otwórz kartę klienta')
  await page.getByText(olderNote).first().waitFor()
})

test('without a model the morning is silent; asked for, the coach says why and can be tried again', async () => {
  generate = notConfigured
  const agent = await agentWithClient('dorota')
  const page = await app.openAs(agent, desktop, { now, storage: { [shownKey(agent)]: null } })
  await untilStored(page, shownKey(agent))
  await openCoach(page)
  await coachOf(page).getByText('nie jest skonfigurowana').waitFor()
  expect(await page.getByText('nie jest skonfigurowana').count()).toBe(1)

  generate = says('Dzień dobry!')
  await press(page, 'Odśwież')
  await coachOf(page).getByText('Nie udało się wygenerować analizy.').waitFor()
  generate = canned
  await press(page, 'Spróbuj ponownie')
  await coachOf(page).getByText('Technika na dziś').waitFor()
})

test('an office that has switched the AI off sends nothing to the model', async () => {
  const page = await app.openAs(await agentWithClient('edyta', 'bez-ai'), desktop, { now })
  await openCoach(page)
  await coachOf(page)
    .getByText(/wyłącz/)
    .waitFor()
  expect(prompts).toEqual([])
})
