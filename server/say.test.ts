/*
 * Checks over HTTP that a refusal comes in the language named in languageHeader, and in Polish
 * when that is absent or unknown; accept-language has no say. One test server serves all the
 * cases, and each case sends it two calls that must be refused.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { languageHeader } from '@/core/texts/languages'
import { translateInto } from '@/core/texts/text'
import { startTestServer, type TestServer } from './testing/startTestServer'

let server: TestServer

beforeAll(async () => {
  server = await startTestServer()
})
// If the start failed, `server` is still undefined, and the `?.` keeps that first error the only
// one.
afterAll(() => server?.close())

async function refusal(path: string, body: object, headers: Record<string, string>): Promise<string> {
  const request = { method: 'POST', headers: { 'content-type': 'application/json', ...headers } }
  const response = await fetch(server.url + path, { ...request, body: JSON.stringify(body) })
  return ((await response.json()) as { message: string }).message
}

// By turns before and after the body is read: what runs then has another context.
test.each([
  ['pl', { 'accept-language': 'de-DE' }],
  ['de', { [languageHeader]: 'de' }],
  ['pl', { [languageHeader]: 'xx' }],
])('a refusal comes in %s for a call with %j', async (language, headers) => {
  const stranger = { email: 'nobody@office.example', password: 'wrong-password' }
  const wrong = translateInto(language, 'server.accounts.wrongCredential')
  expect(await refusal('/accounts/sign-in', stranger, headers)).toBe(wrong)

  // The cases share a server, so a random part keeps their agents' names apart.
  const agent = await server.addPerson(`agent-${crypto.randomUUID().slice(0, 8)}`)
  const signedIn = { ...headers, authorization: `Bearer ${agent.token}` }
  const input = translateInto(language, 'server.wrongInput')
  // A number as leadId is what brings the wrong-input refusal; the valid token gets the call past
  // sign-in.
  expect(await refusal('/fn/gdprForgetClient', { leadId: 7 }, signedIn)).toBe(input)
})
