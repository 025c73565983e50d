// Whichever way a text goes to a model, what identifies people stays here, and what the question needs is readable.
import { beforeEach, expect, test, vi } from 'vitest'
import { requestEmailDrafts } from '@/calendar/notes/emailDrafts'
import { sprawdzPokrycieSzkody } from '@/claims/coverage/sprawdzPokrycieSzkody'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { emptyNewLead } from '@/leads/emptyForms'
import { generateCampaignDraft } from '@/messaging/studio/generateCampaignDraft'
import { callAiGateway } from '@/platform/aiGateway'
import { fakeServer, modelSays } from '@/platform/fakeDevice'
import { fillFieldsFromUtterance } from '@/platform/fillFieldsFromUtterance'
import { askAnalyzerAi } from '@/terms/analyser/askAnalyzerAi'
import { runOwuAnalysis } from '@/terms/analyser/runOwuAnalysis'
import { askForHint } from '@/trainer/live/liveHintRequest'
import { summarizeConversation } from '@/trainer/summary/summarizeConversation'
import { generateMeetingBriefing } from '@/voice/advice/generateMeetingBriefing'
import { handleKelvoBrainDump } from '@/voice/commands/handleKelvoBrainDump'
import { draftApkFromNotes } from '@/voice/draftApkFromNotes'
import { onVoiceAutofill } from '@/voice/leadAutofill'
import { handleGenerateAiSummary } from '@/voice/leadSummary'
import { extractLifeFacts } from '@/voice/notes/extractLifeFacts'
import { extractTasksFromNote, rewriteVoiceNote } from '@/voice/notes/noteAi'
import { readPolicyDocument } from '@/voice/notes/readPolicyDocument'

vi.mock('@/platform/accounts/currentAccount', () => ({ idToken: async () => 'token', checkAccount: () => {} }))
vi.mock('@/platform/database', async (original) => ({ ...(await original<object>()), isOffline: async () => false }))

beforeEach(() => {
  for (const name of ['error', 'warn'] as const) vi.spyOn(console, name).mockImplementation(() => {})
})

const text =
  'Jan Sobol, tel. 601.118.447 albo 601-11-84-47, PESEL 620304 12345, jan@poczta.example, konto 12 1020 1111 0000 1234 5678 9012. Sumy 250 000 150 000 zł od 12.05.2026.'
const secrets = /601.11|620304|@poczta|1020 1111/
const client = { id: 'l', name: 'Jan Sobol', history: [makeHistoryEntry('note', text, '')] }
const { signal } = new AbortController()
const deps = {
  newLead: emptyNewLead,
  givenUpLead: null,
  setGivenUpLead() {},
  setAiToast: () => {},
  setIsAiProcessing: () => {},
  setNewLead: () => {},
  adviserOf: () => ({ uid: 'anna', email: 'anna@kelvo.example', name: 'Anna', language: 'pl' as const }),
}
const talk = { company: '', terms: '', notes: '', client }
const hint = { ...talk, system: '', isPitch: false, fragment: text, earlier: '', given: [] }
const atOnce = <Answer>(answer: Answer) => answer
const claim = { opis: text, osoby: [client.name], rodzaj: '', polisy: [], biblioteka: [] }

test.each<[string, () => Promise<unknown>, 'his name is known'?]>([
  ['a dictated note', () => rewriteVoiceNote(text, client), 'his name is known'],
  ['facts of a life', () => extractLifeFacts(text, [], '', client), 'his name is known'],
  ['a needs analysis', () => draftApkFromNotes(text, '', client), 'his name is known'],
  ['the analysis of a client', () => handleGenerateAiSummary(deps, client), 'his name is known'],
  ['a briefing', () => generateMeetingBriefing(client, { id: 'm', notes: text }), 'his name is known'],
  ['a policy', () => readPolicyDocument(text, client), 'his name is known'],
  ['a claim', () => sprawdzPokrycieSzkody({ db: {} as never, zapytajAI: callAiGateway }, claim), 'his name is known'],
  [
    'a talk',
    () =>
      summarizeConversation({ transcript: text, maPodpisy: false, liczby: null }, talk, { signal, onProgress() {} }),
    'his name is known',
  ],
  ['a live hint', () => askForHint(hint, signal), 'his name is known'],
  ['a voice command', () => handleKelvoBrainDump({ ...deps, executeVoiceActions: async () => {} }, text)],
  ['a personal note', () => extractTasksFromNote({ ...deps, user: { email: '' } }, text)],
  ['a new client', () => onVoiceAutofill(deps, text, atOnce)],
  ['a form', () => fillFieldsFromUtterance(text, [{ klucz: 'a', opis: 'A' }])],
  ['an e-mail', () => requestEmailDrafts(text, 'panel', () => {})],
  ['a campaign', () => generateCampaignDraft(text, '', '')],
  ['a question about terms', () => askAnalyzerAi(text)],
])('%s', async (_road, ask, isKnown) => {
  const fetch = fakeServer(modelSays('{}'))
  await ask().catch(() => {})
  expect(fetch).toHaveBeenCalledTimes(1)
  const sent = String(fetch.mock.calls[0][1].body)
  expect(sent).not.toMatch(secrets)
  expect(sent).toContain('250 000 150 000 zł od 12.05.2026')
  if (isKnown) expect(sent).not.toMatch(/Sobol/)
})

const illness = 'Zapisz, że Jan Sobol miał zawał i leczy się na cukrzycę, a pani Rak bierze leki'

/** A model that answers with what it has read of the illness. */
function readerOf(answer: (said: string) => object) {
  const fetch = vi.fn(async (_address: string, request: RequestInit) => {
    const sent = JSON.parse(String(request.body)).geminiPayload.contents[0].parts[0].text as string
    const [, said = ''] = /"([^"]*\[\[DANE_1\]\][^"]*)"/.exec(sent) ?? []
    return Response.json(modelSays(JSON.stringify(answer(said)))[1])
  })
  vi.stubGlobal('fetch', fetch)
  return fetch
}

type Returned = (back: unknown) => void
const note = { ...deps, leads: [client], user: { email: '' } }

test.each<[string, (said: string) => object, (back: Returned) => Promise<unknown>, 'his name is known'?]>([
  [
    'a voice command',
    (said) => ({ intent: 'SAVE_NOTE', payload: { clientName: said, title: said, message: said, listItems: [said] } }),
    (back) =>
      handleKelvoBrainDump({ ...deps, leads: [client], executeVoiceActions: async (done) => back(done) }, illness),
    'his name is known',
  ],
  ['a personal note', () => ({ status: 'ignore' }), () => extractTasksFromNote(note, illness), 'his name is known'],
  [
    'a new client',
    (message) => ({ message }),
    (back) => onVoiceAutofill({ ...deps, setNewLead: (change) => back(change(emptyNewLead)) }, illness, atOnce),
  ],
  ['a form', (a) => ({ a }), async (back) => back(await fillFieldsFromUtterance(illness, [{ klucz: 'a', opis: 'A' }]))],
  [
    'an e-mail',
    (said) => ({ formal: said, casual: said }),
    async (back) => back(await requestEmailDrafts(illness, 'panel', () => {})),
  ],
])(
  '%s names nobody beside an illness, and has the words again in what comes back',
  async (_road, answer, ask, isKnown) => {
    const fetch = readerOf(answer)
    let back: unknown
    await ask((value) => (back = value))
    const sent = String(fetch.mock.calls[0][1].body)
    expect(sent).not.toMatch(/zawał|leczy się|cukrzyc|bierze leki|\uE000|\uE001/)
    if (isKnown) expect(sent).not.toMatch(/Sobol/)
    if (back) {
      const texts = JSON.stringify(back)
      expect(texts).toContain(illness)
      expect(texts).not.toContain('[[')
    }
  },
)

test('a model reads the name of a new client, which it has to decline, but nothing of his illness', async () => {
  const heard = (clientName: string) => modelSays(JSON.stringify({ intent: 'CREATE_LEAD', payload: { clientName } }))
  const fetch = fakeServer(heard('[[OSOBA_1_2]] Nowak'), heard('Jan Nowak'))
  let done: unknown
  const executeVoiceActions = async (actions: unknown) => void (done = actions)
  const words = 'Dodaj klienta Jana Nowaka, choruje na cukrzycę'
  await handleKelvoBrainDump({ ...deps, leads: [client], executeVoiceActions }, words)
  expect(done).toMatchObject([{ payload: { clientName: 'Jan Nowak' } }])
  expect(String(fetch.mock.lastCall?.[1].body)).toMatch(/Jana Nowaka, \[\[DANE_\d\]\] na \[\[DANE_\d\]\]/)
})

test('a question about terms says which illness, but not whose', async () => {
  const fetch = fakeServer(modelSays('{}'))
  const side = { company: 'Zorza', productId: '' }
  const asked = { mode: 'single', base: 'individual', a: side, b: side, catalogue: [], scope: [] } as const
  const question = 'Jan Sobol miał zawał, czy Zorza zapłaci?'
  await runOwuAnalysis(
    { db: {} as never, analyzerChunkCache: new Map() },
    { ...asked, question, leads: [client] },
    () => {},
  )
  const sent = String(fetch.mock.calls[0][1].body)
  expect(sent).toContain('[[OSOBA_1]] miał zawał, czy Zorza zapłaci?')
  expect(sent).not.toContain('Sobol')
})
