import { afterAll, beforeAll, expect, test } from 'vitest'
import { z } from 'zod'
import { organizationPath } from '@/core/paths'
import { createApp } from '../../createApp'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'
import { serveFunctions } from './serveFunctions'
import { type ServerFunction, serverFunction } from './serverFunction'
import { perHour } from './throttle'

const failingWith = (error: Error) => serverFunction({ caller: 'anyone', handle: () => Promise.reject(error) })

const functions = {
  greet: serverFunction({
    caller: 'signed-in',
    body: z.object({ name: z.string() }),
    handle: ({ body, caller }) => ({ text: `${body.name} <- ${caller.email}` }),
  }),
  signUp: serverFunction({ caller: 'signed-in', admits: ['no-profile'], handle() {} }),
  console: serverFunction({ caller: 'super-admin', handle() {} }),
  limited: serverFunction({ caller: 'signed-in', throttle: perHour(2), handle() {} }),
  peek: serverFunction({ caller: 'signed-in', handle: ({ asCaller }) => asCaller.list(['job_queue']) }),
  broken: failingWith(new Error('Kowalski 601234567')),
  unconfigured: failingWith(new NotConfigured()),
  busy: failingWith(new ProviderFailure('AI: 529', true)),
} as Record<string, ServerFunction>

let server: TestServer
let app: ReturnType<typeof createApp>
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
  server = await startTestServer({
    providers: {
      ai: { generate: async ({ json }) => ({ text: String(json), sources: [] }), readImages: async () => '' },
    },
  })
  app = createApp({ ...server.settings, LOG_LEVEL: 'silent' })
  serveFunctions(app, server, server.identify, functions)
  people.agent = await server.addPerson('agent')
  people.owner = await server.addPerson('owner')
  people.blocked = await server.addPerson('blocked', { isBlocked: true })
  people.newcomer = await server.addPerson('newcomer', null)
  people.titled = await server.addPerson('titled', { role: 'Administrator Systemu' })
  people.forger = { ...people.agent, token: 'made-up' }
})
afterAll(() => server.close())

function call(who: string, name: string, payload: object | string = { name: 'Ala' }) {
  const headers = {
    'content-type': 'application/json',
    ...(people[who] && { authorization: `Bearer ${people[who].token}` }),
  }
  return app.inject({ method: 'POST', url: `/fn/${name}`, headers, payload })
}

test('a function gets the checked input and the caller behind the token', async () => {
  expect((await call('agent', 'greet')).json()).toEqual({ ok: true, success: true, text: 'Ala <- agent@kelvo.example' })
})

test.each<[string, string, number, (object | string)?]>([
  ['nobody', 'greet', 401],
  ['forger', 'greet', 401],
  ['blocked', 'greet', 401],
  ['newcomer', 'greet', 403],
  ['newcomer', 'signUp', 200],
  ['titled', 'console', 403],
  ['owner', 'console', 200],
  ['agent', 'peek', 403],
  ['agent', 'greet', 400, { name: 5 }],
  ['agent', 'greet', 400, '{broken'],
  ['agent', 'greet', 413, { name: 'x'.repeat(1_100_000) }],
  ['nobody', 'unconfigured', 501],
  ['nobody', 'busy', 503],
])('%s calling %s gets %i', async (who, name, status, body) => {
  const response = await call(who, name, body)
  expect([response.statusCode, response.json().ok]).toEqual([status, status === 200])
})

test('our own fault tells the caller nothing', async () => {
  const response = await call('nobody', 'broken')
  expect(response.statusCode).toBe(500)
  expect(response.body).not.toContain('Kowalski')
})

test('the limit is per user and holds for calls at the same moment', async () => {
  const responses = await Promise.all([1, 2, 3, 4].map(() => call('agent', 'limited')))
  expect(responses.map((response) => response.statusCode).sort()).toEqual([200, 200, 429, 429])
  expect(Number(responses.find((response) => response.statusCode === 429)?.headers['retry-after'])).toBeGreaterThan(
    3500,
  )
  expect((await call('owner', 'limited')).statusCode).toBe(200)
})

test.each([
  [{}, undefined, [], 200],
  [{ aiEnabled: false }, 'notatki', [], 403],
  [{ aiFunctions: { asystent: false } }, undefined, [], 403],
  [{ aiFunctions: { asystent: false } }, 'notatki', [], 200],
  [{ aiFunctions: { asystent: false } }, 'wizytowka', [], 403],
  [{ aiFunctions: { detektyw: false } }, 'notatki', [{ google_search: {} }], 403],
])('with the switches %j, AI asked as %s with tools %j answers %i', async (switches, named, tools, status) => {
  await server.documents.set(organizationPath('biuro'), switches)
  const response = await server.app.inject({
    method: 'POST',
    url: '/fn/askKelvoAI',
    headers: { authorization: `Bearer ${people.agent.token}`, ...(named && { 'x-ai-function': named }) },
    payload: {
      geminiPayload: {
        contents: [{ parts: [{ text: 'Cześć' }] }],
        tools,
        generationConfig: { responseMimeType: 'application/json' },
      },
    },
  })
  expect(response.statusCode).toBe(status)
  expect(response.json().candidates?.[0].content.parts[0].text).toBe(status === 200 ? 'true' : undefined)
})
