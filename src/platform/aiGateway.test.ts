import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { setAiDisabledHandler } from './aiFlags'
import { callAiGateway } from './aiGateway'
import { fakeServer, modelSays } from './fakeDevice'
import { fillFieldsFromUtterance, type PoleMikrofonu } from './fillFieldsFromUtterance'

vi.mock('./accounts/currentAccount', () => ({ idToken: async () => 'token' }))

const notice = vi.fn()
beforeEach(() => setAiDisabledHandler(notice.mockClear()))
afterEach(() => vi.unstubAllGlobals())

test('a call names its switch, asks for JSON and gets it bare', async () => {
  const fetch = fakeServer(modelSays('```json\n{"a":1}\n```'))
  expect(await callAiGateway('Pytanie', { expectJson: true, aiFunction: 'notatki' })).toBe('{"a":1}')

  const { headers, body } = fetch.mock.calls[0][1]
  expect(headers).toMatchObject({ 'X-AI-Function': 'notatki' })
  expect(JSON.parse(String(body)).geminiPayload).toEqual({
    contents: [{ parts: [{ text: 'Pytanie' }] }],
    generationConfig: { temperature: 0.3, responseMimeType: 'application/json' },
  })
})

test.each([
  [403, { error: 'Biuro wyłączyło AI.' }, 'ai-wylaczone', ['Biuro wyłączyło AI.']],
  [403, {}, 'ai-wylaczone', ['Ta funkcja została wyłączona przez administratora Twojej organizacji.']],
  [501, {}, 'ai-wylaczone', ['Ta funkcja nie jest skonfigurowana na tym serwerze.']],
  [503, { error: 'Zajęty' }, 'AI Gateway error: 503', []],
])('the answer %i %j fails the call', async (status, answer, message, notices) => {
  fakeServer([status, answer])
  await expect(callAiGateway('Pytanie')).rejects.toThrow(message)
  expect(notice.mock.calls.flat()).toEqual(notices)
})

const fields: PoleMikrofonu[] = [
  { klucz: 'name', opis: 'imię', typ: 'imie' },
  { klucz: 'kids', opis: 'dzieci' },
  { klucz: 'kind', opis: 'rodzaj', typ: 'lista:Telefon|Spotkanie' },
]

test.each([
  ['{"name":" Jan ","kids":0,"kind":"Telefon","other":"x"}', { name: 'Jan', kids: '0', kind: 'Telefon' }],
  ['{"name":"NULL","kids":" ","kind":"telefon"}', null],
])('of the answer %s a form takes only real values', async (answer, values) => {
  const fetch = fakeServer(modelSays(answer))
  expect(await fillFieldsFromUtterance('pan "Jan"', fields, 'klient', new Date(2026, 8, 18))).toEqual(values)

  const prompt = JSON.parse(String(fetch.mock.calls[0][1].body)).geminiPayload.contents[0].parts[0].text
  expect(prompt).toContain(`WYPOWIEDŹ: "pan 'Jan'"`)
  expect(prompt).toContain('- "kind": rodzaj [jedna z wartości: Telefon, Spotkanie]')
  expect(prompt).toContain('2026-09-18 (piątek)')
})
