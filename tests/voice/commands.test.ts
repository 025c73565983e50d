// The road of a voice command: from the microphone through the model to what is stored, and back by undo.
import type { BrowserContextOptions, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import * as paths from '@/core/database/paths'
import type { GlobalEvent, PersonalNote } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import { type AiModel, NotConfigured } from '@server/providers/contract'
import { desktop, phone } from '../support/browser'
import { startApp, type TestApp } from '../support/startApp'

/**
 * One app and its database serve every test here. The tests stay apart because each signs in a
 * person of its own and reads back only the records under that person's email or uid.
 */
let app: TestApp
/**
 * Looked up anew at each call of the model, so a test can change the reply although the app was
 * started once with a single `ai`. It stays in force until the next assignment, so set it before
 * sending the command.
 */
let answer: () => string | Promise<string>

const ai: AiModel = {
  // Only a prompt with this marker gets the test's reply; any other prompt gets an empty object. A
  // rejected `answer` passes through the `await` and so becomes a failure of the model call
  // itself.
  generate: async ({ contents: [{ text }] }) => ({
    text: text.includes('AGENT UTTERANCE') ? await answer() : '{}',
    sources: [],
  }),
  readImages: async () => '',
}

/**
 * Takes pairs, so `['FILTER_DATA', { filterStatus: 'X' }]` becomes
 * `{"actions":[{"intent":"FILTER_DATA","payload":{"filterStatus":"X"}}]}`. Several pairs make one
 * batch in the order given.
 */
function modelHears(...actions: [intent: string, payload: object][]): void {
  answer = () => JSON.stringify({ actions: actions.map(([intent, payload]) => ({ intent, payload })) })
}

beforeAll(async () => {
  app = await startApp({ providers: { ai } })
  // The one organisation with the assistant switched off, which the "refused" case below relies
  // on.
  await app.documents.set(paths.organizationPath('bez_ai'), { name: 'Bez AI', aiEnabled: false })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

/** Runs in the page. It says its words only as it is stopped, as a real one does in mid-sentence. */
function installRecogniser() {
  // Playwright passes the enclosing function to the page as source text, so nothing declared
  // outside it can be used in here.
  class Recogniser extends EventTarget {
    onresult?: (event: object) => void
    onend?: () => void
    start() {}
    stop() {
      // The words come only after `stop()` has returned, so code that read the text straight after
      // stopping would miss them.
      setTimeout(() => {
        // Imitates the browser's result: a list of alternatives that also carries an `isFinal`
        // flag, which a plain array lacks.
        const result = Object.assign([{ transcript: 'dentysta piątego maja o 15:30' }], { isFinal: true })
        this.onresult?.({ resultIndex: 0, results: [result] })
        // The end is told both through the handler property and as an event, so either way of
        // listening hears it.
        this.onend?.()
        this.dispatchEvent(new Event('end'))
      })
    }
  }
  Object.assign(window, { SpeechRecognition: Recogniser, webkitSpeechRecognition: Recogniser })
}

interface Scene {
  clients?: LeadFields[]
  device?: BrowserContextOptions
  orgId?: string
}

async function agentAtWork(name: string, { clients = [], device = desktop, orgId = 'biuro' }: Scene = {}) {
  const agent = await app.addPerson(name, { orgId, demoSeeded: true, hologramGuideOptOut: true })
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId, createdAt: new Date().toISOString() }
  // The client's own fields are spread last, so a test may override the status or any of the
  // agent's fields.
  for (const client of clients) await app.documents.add([paths.leadsCollection], { status: 'Nowy', ...own, ...client })
  // An init script runs before the page's own scripts, so the app finds the recogniser already in
  // place.
  const page = await app.openAs(agent, device, { prepare: (opened) => opened.addInitScript(installRecogniser) })
  const mine = [where('user', '==', agent.email)]
  return {
    page,
    // These three are functions because each call queries the database again; a list taken once
    // would not show later changes.
    entries: () => app.documents.list<GlobalEvent>(paths.dataPath(paths.globalCalendarCollection), mine),
    notes: () => app.documents.list<PersonalNote>(paths.dataPath(paths.personalNotesCollection), mine),
    leads: () => app.documents.list<LeadFields>([paths.leadsCollection], [where('agentUid', '==', agent.uid)]),
  }
}

const centre = (page: Page) => page.getByRole('dialog', { name: 'Centrum poleceń' })
/**
 * `exact` keeps out longer names that merely contain this one, and `last` takes the button
 * furthest on in the document when several share the name.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()

async function command(page: Page, text: string): Promise<void> {
  await press(page, 'Szybki zapis')
  await centre(page).getByRole('textbox').fill(text)
  await press(page, 'Wykonaj')
}

test('a dictated command becomes a calendar entry, even when it is sent in mid-sentence', async () => {
  const { page, entries } = await agentAtWork('anna')
  // The reply has no time on purpose: the 15:30 expected at the end can only come from the
  // dictated words.
  modelHears(['SCHEDULE_EVENT', { title: 'Dentysta', date: '2031-05-05' }])
  await press(page, 'Szybki zapis')
  await centre(page).getByRole('button', { name: 'Dyktuj głosem' }).click()
  // Sending before the recogniser is listening would not test an interrupted sentence.
  await centre(page).getByText('Słucham…').waitFor()
  await press(page, 'Wykonaj')

  await page.getByText('Dodano do kalendarza — Dentysta').waitFor()
  await centre(page).waitFor({ state: 'detached' })
  expect(await entries()).toMatchObject([{ title: 'Dentysta', date: '2031-05-05', time: '15:30' }])
})

test('of two clients of one name the chosen one gets the status, and only after a yes', async () => {
  const clients = [
    { name: 'Adam Gajda', phone: '601234567' },
    { name: 'Ewa Gajda', address: 'ul. Długa 3, 31-147 Kraków' },
  ]
  const { page, leads } = await agentAtWork('basia', { clients })
  const statuses = async () => Object.fromEntries((await leads()).map(({ name, status }) => [name, status]))
  // The surname alone fits both clients, which forces the choice; the status is in lower case here
  // but is expected in storage as "Niezainteresowany".
  modelHears(['UPDATE_LEAD_STATUS', { clientName: 'Gajda', status: 'niezainteresowany' }])

  for (const decision of ['Nie', 'Tak']) {
    await command(page, 'Gajda nie chce polisy')
    await page.getByRole('radio', { name: /Ewa Gajda.*Kraków/ }).check()
    await press(page, 'Wybierz: Ewa Gajda')
    await page.getByText('Ewa Gajda: zmienić status na „Niezainteresowany”?').waitFor()
    // On the first pass this shows that choosing a client changes nothing yet, on the second also
    // that "Nie" left both statuses alone.
    expect(await statuses()).toEqual({ 'Adam Gajda': 'Nowy', 'Ewa Gajda': 'Nowy' })
    await press(page, decision)
    await centre(page).waitFor({ state: 'detached' })
  }
  await page.getByPlaceholder('Napisz lub nagraj notatkę...').waitFor()
  expect(await statuses()).toEqual({ 'Adam Gajda': 'Nowy', 'Ewa Gajda': 'Niezainteresowany' })

  modelHears(['FILTER_DATA', { filterStatus: 'Niezainteresowany' }])
  await command(page, 'pokaż niezainteresowanych')
  await page.getByRole('main').getByText('Adam Gajda').waitFor({ state: 'detached' })
  await page.getByRole('main').getByText('Ewa Gajda').waitFor()
})

test('on a phone a batch of a client, a checklist and an entry is undone with one press', async () => {
  const { page, entries, notes, leads } = await agentAtWork('celina', { device: phone })
  const stored = async () => [...(await entries()), ...(await notes()), ...(await leads())]
  modelHears(
    ['CREATE_LEAD', { clientName: 'Iga Wrona' }],
    ['CREATE_CHECKLIST', { title: 'Dokumenty', listItems: ['dowód'] }],
    ['SCHEDULE_EVENT', { title: 'Podpis', date: '2031-05-05' }],
  )
  await command(page, 'nowa klientka Iga Wrona, lista dokumentów i podpis')
  await page.getByText('Zapisano: Iga Wrona · Dokumenty · Podpis').waitFor()
  await page.getByRole('main').getByText('Iga Wrona').first().waitFor()
  // One client, one checklist and one calendar entry, so 1 + 1 + 1 across three collections.
  expect(await stored()).toHaveLength(3)

  // The offer outlasts another command, and covers none of its buttons.
  modelHears(['READ_SCHEDULE', { date: '2031-05-05' }])
  await command(page, 'co mam piątego maja')
  const schedule = page.getByRole('dialog', { name: '05.05.2031' })
  await schedule.getByText('Podpis').waitFor()
  await schedule.getByRole('button', { name: 'Zamknij' }).click()

  await press(page, 'Cofnij')
  await page.getByText('Usunięte wpisy: 3').waitFor()
  expect(await stored()).toEqual([])
})

test("taking back a client's appointment leaves what the command before it had stored", async () => {
  const { page, leads } = await agentAtWork('ela', { clients: [{ name: 'Adam Gajda', phone: '601234567' }] })
  modelHears(['CREATE_LEAD', { clientName: 'Iga Wrona' }])
  await command(page, 'nowa klientka Iga Wrona')
  await page.getByText('Zapisano: Iga Wrona').waitFor()

  const term = { date: '2031-05-05', time: '10:00' }
  modelHears(['SCHEDULE_EVENT', { title: 'Spotkanie z Adamem Gajdą', clientName: 'Adam Gajda', ...term }])
  await command(page, 'spotkanie z Adamem Gajdą 5 maja 2031 o 10')
  await page.getByText(/^Zapisano: Adam Gajda/).waitFor()
  // A client without any `meetings` counts as 0, so the new client can be compared with the one
  // who has an appointment.
  const planned = async () =>
    Object.fromEntries((await leads()).map(({ name, meetings = [] }) => [name, meetings.length]))
  expect(await planned()).toEqual({ 'Adam Gajda': 1, 'Iga Wrona': 0 })

  await press(page, 'Cofnij')
  // Polled because no message is awaited after the undo. Iga Wrona must still be a key here: her
  // absence would mean that the undo had reached the earlier command too.
  await expect.poll(planned).toEqual({ 'Adam Gajda': 0, 'Iga Wrona': 0 })
})

// Each row gives a name that also serves as the person's, an organisation, the sentence to be
// shown, and the reply. The first reply is JSON cut short, the second a rejection; the third
// parses, so only the organisation's setting can stop it.
test.each<[string, string, string, typeof answer]>([
  ['broken', 'biuro', 'zapisuję oryginał', () => '{"intent": "SCHED'],
  ['missing', 'biuro', 'AI nie jest skonfigurowane', () => Promise.reject(new NotConfigured('AI'))],
  ['refused', 'bez_ai', 'Biuro wyłączyło asystenta AI', () => '{"intent": "READ_SCHEDULE"}'],
])('with a %s answer the words are kept as a note', async (name, orgId, sentence, failing) => {
  const { page, notes } = await agentAtWork(name, { orgId })
  answer = failing
  await command(page, 'oddzwonić w sprawie OC')
  await page.getByText(sentence).waitFor()
  expect(await notes()).toMatchObject([{ content: 'oddzwonić w sprawie OC' }])
})

test('the words stay in the window while the model is silent, and become a note when time is up', async () => {
  const { page, notes } = await agentAtWork('dorota')
  // Replaces the page's timeout signal with one the test can abort, so no real waiting is needed.
  // It must be done before the command, which would otherwise get a real timer.
  const giveUp = await page.evaluateHandle(() => {
    const patience = new AbortController()
    AbortSignal.timeout = () => patience.signal
    return patience
  })
  let endSilence = (_text: string) => {}
  // The executor runs at once, so `endSilence` already resolves this promise when the model is
  // first asked.
  const silence = new Promise<string>((resolve) => (endSilence = resolve))
  answer = () => silence

  await command(page, 'oddzwonić w sprawie AC')
  await centre(page).getByRole('button', { name: 'Przetwarzam…' }).waitFor()
  expect(await centre(page).getByRole('textbox').inputValue()).toBe('oddzwonić w sprawie AC')
  await giveUp.evaluate((patience) => patience.abort())
  await page.getByText('zapisuję oryginał').waitFor()
  // Releases the model call that is still waiting on the promise, which would otherwise never
  // settle.
  endSilence('{}')
  expect(await notes()).toMatchObject([{ content: 'oddzwonić w sprawie AC' }])
})
