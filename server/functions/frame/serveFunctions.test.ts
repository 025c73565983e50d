/*
 * Tests the frame around server functions: who is let in, how large and how odd a body may be, how
 * many calls run at once, and what a refusal reveals. Small made-up functions are served by an app
 * of their own and reached through `call`, while tests that use the server itself reach the real
 * functions. Both share one database and the same people. The people are made once, so whatever a
 * test uses up or changes about them stays so for the tests after it.
 */
import { once } from 'node:events'
import { request as httpRequest } from 'node:http'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { z } from 'zod'
import { organizationPath, userPath } from '@/core/database/paths'
import { pause } from '@/platform/pause'
import { createApp } from '../../createApp'
import { NotConfigured, ProviderFailure } from '../../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../../testing/startTestServer'
import { allFunctions, serveFunctions } from './serveFunctions'
import { type ServerFunction, serverFunction } from './serverFunction'
import { perHour } from './throttle'

/**
 * Open to anyone, so the error under test comes from the handler and not from a missing sign-in.
 */
const failingWith = (error: Error) => serverFunction({ caller: 'anyone', handle: () => Promise.reject(error) })

/**
 * Each entry sets one demand of the frame, so a wrong status points to a single check. `peek`
 * reads through asCaller, where the database rules and not the frame must refuse.
 */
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

/** Ends when it is told to. */
const slow = { running: 0, end: [] as (() => void)[] }
// Each call counts itself in and then waits until its resolver in `end` is called, so a test can
// see how many run at the same moment.
functions.slow = serverFunction({
  caller: 'signed-in',
  async handle() {
    slow.running++
    await new Promise<void>((resolve) => slow.end.push(resolve))
  },
})

let server: TestServer
let app: ReturnType<typeof createApp>
const people: Record<string, TestPerson> = {}

beforeAll(async () => {
  server = await startTestServer({
    providers: {
      ai: { generate: async ({ json }) => ({ text: String(json), sources: [] }), readImages: async () => '' },
    },
  })
  // A second app over the same server: it serves the functions above and is called with inject,
  // without a port of its own.
  app = createApp({ ...server.settings, LOG_LEVEL: 'silent' })
  serveFunctions(app, server, server.identify, functions)
  people.agent = await server.addPerson('agent')
  people.owner = await server.addPerson('owner')
  people.blocked = await server.addPerson('blocked', { isBlocked: true })
  people.newcomer = await server.addPerson('newcomer', null)
  // A title in the profile is only text and must not open what is kept for the super admin.
  people.titled = await server.addPerson('titled', { role: 'Administrator Systemu' })
  // Has a real person's data with a token nobody issued, so only the token can give him away.
  people.forger = { ...people.agent, token: 'made-up' }
})
afterAll(() => server.close())

/**
 * A name that is not among the people, such as 'nobody', sends no authorization header.
 */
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

test('of a hundred calls of one account ten run at a time, and a colleague waits for none of them', async () => {
  const many = Array.from({ length: 100 }, () => call('agent', 'slow'))
  // Polling waits until ten have started. The second look, after the colleague's answer, shows
  // that the other ninety are still held back.
  await expect.poll(() => slow.running).toBe(10)
  expect((await call('owner', 'greet')).statusCode).toBe(200)
  expect(slow.running).toBe(10)
  // One release would not be enough: as ten calls end, the next ten start and wait in turn, so the
  // list is emptied again and again until all hundred have answered.
  const ending = setInterval(() => slow.end.splice(0).forEach((end) => end()), 1)
  expect(new Set((await Promise.all(many)).map(({ statusCode }) => statusCode))).toEqual(new Set([200]))
  clearInterval(ending)
})

// Some rows prove an order of checks. The schema of `greet` would just drop `more`, so that 400
// must come from another check. `busy` usually answers 503, so its 413 shows that the size is
// judged before the function runs, and at 70,000 characters for a function open to anyone.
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
  ['agent', 'greet', 400, { name: 'Ala', more: Array.from({ length: 10_000 }, () => 1) }],
  ['agent', 'greet', 413, { name: 'x'.repeat(1_100_000) }],
  ['nobody', 'busy', 413, { name: 'x'.repeat(70_000) }],
  ['nobody', 'unconfigured', 501],
  ['nobody', 'busy', 503],
])('%s calling %s gets %i', async (who, name, status, body) => {
  const response = await call(who, name, body)
  expect([response.statusCode, response.json().ok]).toEqual([status, status === 200])
})

test.each([
  ['a call', 'POST', () => '/fn/findUserByEmail', '{"email":"a@x.pl"}'],
  ['an upload', 'PUT', (uid: string) => `/files/stored?path=avatars/${uid}_1`, '\x89PNG\r\n\x1a\n....'],
])('%s whose sender is blocked while its body comes is refused', async (_, method, address, body) => {
  const person = await server.addPerson(`slow${method}`)
  const request = httpRequest(server.url + address(person.uid), {
    method,
    headers: {
      authorization: `Bearer ${person.token}`,
      'content-type': 'application/json',
      'transfer-encoding': 'chunked',
    },
  })
  // The first byte opens the request while the person is still in good standing, and the pause
  // gives the server time to read the headers. The 401 at the end therefore shows that he is
  // checked again once the body is complete.
  request.write(body.slice(0, 1), 'latin1')
  await pause(300)
  await server.documents.update(userPath(person.uid), { isBlocked: true })
  // Sent as latin1 so that a character such as \x89 stays one byte; UTF-8 would make two of it and
  // spoil the PNG signature.
  request.end(body.slice(1), 'latin1')
  const [response] = await once(request, 'response')
  expect(response.statusCode).toBe(401)
})

test('nobody fills the memory with bodies whose last byte never comes', async () => {
  const { token } = await server.addPerson('endless')
  // Announces 39 MiB but sends a single byte, so the server must decide by the announced length
  // and not by what has arrived.
  const begin = () => {
    const request = httpRequest(`${server.url}/fn/transcribeKelvoAudio`, {
      method: 'POST',
      headers: {
        authorization: `Bearer ${token}`,
        'content-type': 'application/json',
        'content-length': 39 * 1024 * 1024,
      },
    })
    // Destroying a request can raise an error event, and without a listener that would end the
    // test run.
    request.on('error', () => {}).write('{')
    return request
  }
  const held = Array.from({ length: 4 }, begin)
  await pause(500)
  // Four held bodies announce 156 MiB together; the fifth must be turned away at once instead of
  // waiting for room.
  const [refused] = await once(begin(), 'response')
  expect(refused.statusCode).toBe(503)
  for (const request of held) request.destroy()
  await pause(500)
  const again = begin()
  // Silence is the success here: the request is accepted and waits for its body, so the pause wins
  // the race with undefined. An answer would mean that the room of the four destroyed requests was
  // not given back.
  expect(await Promise.race([once(again, 'response'), pause(500)])).toBeUndefined()
  again.destroy()
})

/** A body of the right form, in which every text holds what no database can. */
function oddBody(schema: z.core.JSONSchema.BaseSchema | boolean = {}): unknown {
  // Follows the JSON schema downwards. Fixed values and choices are kept valid, so the body gets
  // past them and the odd texts reach the code behind. Of several alternatives the first is taken,
  // an array gets one item, and numbers are the largest safe integer.
  if (typeof schema === 'boolean') return null
  const { const: only, enum: choices, anyOf, oneOf, properties = {}, items } = schema
  if (only !== undefined || choices) return only ?? choices?.[0]
  if (anyOf ?? oneOf) return oddBody((anyOf ?? oneOf)![0])
  if (schema.type === 'string') return 'a\0@x.pl'
  if (schema.type === 'array') return [oddBody(items as z.core.JSONSchema.BaseSchema)]
  if (schema.type === 'integer' || schema.type === 'number') return Number.MAX_SAFE_INTEGER
  return Object.fromEntries(Object.entries(properties).map(([name, inner]) => [name, oddBody(inner)]))
}

// Odd input may be refused in whatever way fits, but a 500 would blame the server. Names are
// gathered and compared once at the end, so one run shows all functions that fail.
test('no function takes odd input for a fault of its own', async () => {
  const failed: string[] = []
  for (const [name, { body = z.object(), method }] of Object.entries(allFunctions)) {
    if (method === 'GET') continue
    const schema = z.toJSONSchema(body, { io: 'input', unrepresentable: 'any' })
    // oddBody would take just the first alternative, so a body that is a union is split here: one
    // with eight actions gives eight calls.
    const forms = schema.oneOf ?? schema.anyOf ?? [schema]
    for (const [number, form] of forms.entries()) {
      // A new person for each form, so that limits counted per user do not build up and hide a 500
      // behind a 429.
      const manager = await server.addPerson(`${name}${number}`, { role: 'Manager Zespołu' })
      const { status } = await server.call(manager, name, oddBody(form) as object)
      if (status === 500) failed.push(name)
    }
  }
  expect(failed).toEqual([])
})

test('only behind https are browsers told to stay there', async () => {
  // The address is read from the settings, so each case needs an app of its own.
  const header = async (PUBLIC_URL: string) =>
    (await createApp({ ...server.settings, PUBLIC_URL, LOG_LEVEL: 'silent' }).inject('/')).headers[
      'strict-transport-security'
    ]
  expect(await header('http://localhost:3000')).toBeUndefined()
  // Eight digits of seconds come to more than a hundred days.
  expect(await header('https://kelvo.example')).toMatch(/^max-age=\d{8}/)
})

test('our own fault tells the caller nothing', async () => {
  const response = await call('nobody', 'broken')
  expect(response.statusCode).toBe(500)
  // The name is part of the message the function threw; finding it in the answer would mean that
  // the inner text leaks out.
  expect(response.body).not.toContain('Kowalski')
})

test('the limit is per user and holds for calls at the same moment', async () => {
  // All four start together, so a limit that counts only finished calls would let through more
  // than two.
  const responses = await Promise.all([1, 2, 3, 4].map(() => call('agent', 'limited')))
  expect(responses.map((response) => response.statusCode).sort()).toEqual([200, 200, 429, 429])
  // The wait lies close to the full hour of 3600 seconds, since the calls were made just now.
  expect(Number(responses.find((response) => response.statusCode === 429)?.headers['retry-after'])).toBeGreaterThan(
    3500,
  )
  expect((await call('owner', 'limited')).statusCode).toBe(200)
})

// The rows show what each switch covers. A call without a name falls under 'asystent', as
// 'wizytowka' does, while 'notatki' does not. A search tool is judged by the 'detektyw' switch
// whatever name the call gives.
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
