/*
 * Exercises the SMS, company registry and push gateways without a network, by putting a function
 * in the place of the global `fetch`. A test installs its answers first, then calls the gateway,
 * and last checks the result, the failure or the recorded requests. Each installed function
 * records into a list of its own, so a test that installs a second one no longer sees new requests
 * in the first list.
 */
import { generateKeyPairSync } from 'node:crypto'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { readSettings } from '../settings'
import { companyRegistry } from './lookups'
import { pushGateway, smsGateway } from './messages'

// Otherwise the answers of one test would still be given in the next.
afterEach(() => vi.unstubAllGlobals())

interface Asked {
  url: string
  headers: Headers
  body: string
}

/** Stands in for the outside world, and gives what was asked of it. */
function answerWith(answer: (request: Asked) => Response | Promise<Response>): Asked[] {
  // The test holds this same array while it fills, so it can look into it after a call or empty it
  // between two calls.
  const asked: Asked[] = []
  vi.stubGlobal('fetch', async (url: string | URL, init: RequestInit = {}) => {
    // `Headers` ignores the case of names, so a test may ask for `authorization` however the
    // gateway wrote it. A missing body becomes an empty string, which keeps the text checks below
    // from failing on undefined.
    const request = { url: String(url), headers: new Headers(init.headers), body: String(init.body ?? '') }
    // Noted before the answer is made, so a request whose answer rejects is in the list too.
    asked.push(request)
    return answer(request)
  })
  return asked
}

/**
 * Made before any `fetch` is replaced, so these tests work only while the gateway looks `fetch` up
 * at the time of each call.
 */
const sms = smsGateway(readSettings({ SMS_KEY: 'klucz' }))!

test('an SMS goes out as the gateway wants it', async () => {
  const asked = answerWith(() => Response.json({ count: 1, list: [{ id: 'a1', points: 0.17, status: 'QUEUE' }] }))
  expect(await sms.send('501 234 567', 'Zażółć & ok?')).toBe('a1')
  expect(asked[0].url).toBe('https://api.smsapi.pl/sms.do')
  expect(asked[0].headers.get('authorization')).toBe('Bearer klucz')
  // The body is read back as a form, which shows that the Polish letters and the `&` survive the
  // encoding. The number gains its country code and loses its spaces: '501 234 567' leaves as
  // '48501234567'.
  expect(Object.fromEntries(new URLSearchParams(asked[0].body))).toEqual({
    to: '48501234567',
    message: 'Zażółć & ok?',
    format: 'json',
    encoding: 'utf-8',
  })
})

/**
 * The cause is what tells this from a bare `TypeError`: a refused connection means that nothing
 * was sent, while a line cut later leaves that open.
 */
const noConnection = new TypeError('fetch failed', { cause: { code: 'ECONNREFUSED' } })
/**
 * The status is 200 unless given, since a refusal can stand in the body of an answer that HTTP
 * calls a success.
 */
const refusing = (error: number, status = 200) => Response.json({ error, message: 'No' }, { status })

// The last two columns are `isBusy` and `mayHaveLeft`. A readable refusal settles that no SMS went
// out, so `mayHaveLeft` is false even with status 401; a 502 or a cut line settles nothing, so it
// is true. An answer with an empty list has no error code, and the HTTP status 200 is named in its
// place.
test.each([
  ['has no credit', () => refusing(103), 'SMS: refused with code 103', true, false],
  ['refuses the key', () => refusing(101, 401), 'SMS: refused with code 101', true, false],
  ['refuses the number', () => refusing(13), 'SMS: refused with code 13', false, false],
  ['sends nothing', () => Response.json({ count: 0, list: [] }), 'SMS: refused with code 200', false, false],
  ['is down', () => new Response('<html>', { status: 502 }), 'SMS: 502', false, true],
  ['cuts the line', () => Promise.reject(new TypeError()), 'SMS: no readable answer', false, true],
  ['cannot be reached', () => Promise.reject(noConnection), 'SMS: no readable answer', false, false],
])('an SMS fails when the gateway %s', async (_what, answer, message, isBusy, mayHaveLeft) => {
  answerWith(answer)
  const failure = { name: 'ProviderFailure', message, isBusy, mayHaveLeft }
  await expect(sms.send('+48501234567', 'x')).rejects.toMatchObject(failure)
})

test('an SMS with an id can be sent again after a broken answer, since the gateway takes it once', async () => {
  // One answer for each request: first a broken one, then a refusal with code 53. A third request
  // would find the list empty and throw.
  const answers = [() => new Response('', { status: 500 }), () => refusing(53)]
  const asked = answerWith(() => answers.shift()!())
  const send = () => sms.send('501234567', 'x', { id: 'reminder_1' })
  // With an id the broken answer counts as `isBusy`, unlike the 502 without an id above, because
  // repeating the SMS cannot deliver it twice.
  await expect(send()).rejects.toMatchObject({ isBusy: true })
  // Code 53 does not reject here: it means that the first attempt was taken, so the call succeeds
  // and gives the id that was sent.
  const idx = await send()
  expect(asked.map(({ body }) => new URLSearchParams(body).get('idx'))).toEqual([idx, idx])
})

const soap = (name: string, content: string) =>
  new Response(`<s:Envelope><s:Body><R><${name}Result>${content}</${name}Result></R></s:Body></s:Envelope>`)
/**
 * The `&` has to go first. Replaced last, it would hit the entities just made and turn `&lt;` into
 * `&amp;lt;`.
 */
const escaped = (xml: string) => xml.replace(/&/g, '&amp;').replace(/</g, '&lt;').replace(/>/g, '&gt;')

/**
 * The register is asked twice, for a session and then for the company, and the body tells which it
 * is. The company's XML travels as escaped text inside the envelope, so it is unpacked twice:
 * `&amp;` in a test's XML goes out as `&amp;amp;` and ends as `&`.
 */
function answerSearch(xml: string) {
  return answerWith(({ body }) =>
    body.includes('Zaloguj') ? soap('Zaloguj', 'sid') : soap('DaneSzukajPodmioty', escaped(xml)),
  )
}

const registry = companyRegistry(readSettings({ REGISTRY_KEY: 'klucz' }))

test('a company is found by its tax number', async () => {
  const asked = answerSearch(
    `<root><dane><Nazwa>KWIATY &amp; SYN</Nazwa><Ulica>ul. Długa</Ulica><NrNieruchomosci>5</NrNieruchomosci>
     <NrLokalu>2</NrLokalu><KodPocztowy>00-001</KodPocztowy><Miejscowosc>Warszawa</Miejscowosc></dane></root>`,
  )
  expect(await registry.byTaxNumber('5261040567')).toEqual({
    nazwa: 'KWIATY & SYN',
    ulica: 'ul. Długa',
    nrDomu: '5/2',
    kodPocztowy: '00-001',
    miasto: 'Warszawa',
  })
  expect(asked.every(({ url }) => url.startsWith('https://wyszukiwarkaregon.stat.gov.pl/'))).toBe(true)

  // Emptied in place, because the replaced `fetch` goes on writing into this very array.
  asked.length = 0
  // Text that is no tax number gives null before any request, so its markup never gets into the
  // XML that is sent.
  expect(await registry.byTaxNumber('1</Nip>')).toBeNull()
  expect(asked).toEqual([])
})

test('a company that is not registered is none; a register that fails is a failure', async () => {
  // The register reports an unknown company as a record with an error code inside a successful
  // answer, and that has to become null rather than a company without a name.
  answerSearch('<root><dane><ErrorCode>4</ErrorCode><ErrorMessagePl>Nie znaleziono</ErrorMessagePl></dane></root>')
  expect(await registry.byTaxNumber('5261040567')).toBeNull()
  answerWith(() => new Response('', { status: 503 }))
  await expect(registry.byTaxNumber('5261040567')).rejects.toMatchObject({ name: 'ProviderFailure' })
})

/**
 * Each call generates a key and writes it into a new temporary directory, so no two gateways share
 * a key file.
 */
function pushService() {
  const { privateKey } = generateKeyPairSync('rsa', {
    modulusLength: 2048,
    publicKeyEncoding: { type: 'spki', format: 'pem' },
    privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  })
  const key = { project_id: 'kelvo', client_email: 'push@kelvo.example', private_key: privateKey }
  const file = join(mkdtempSync(join(tmpdir(), 'push-')), 'key.json')
  writeFileSync(file, JSON.stringify(key))
  return pushGateway(readSettings({ PUSH_KEY_FILE: file }))!
}
const fcmError = 'type.googleapis.com/google.firebase.fcm.v1.FcmError'
const badRequest = 'type.googleapis.com/google.rpc.BadRequest'
const refused = (code: number, details: object[]) => Response.json({ error: { code, details } }, { status: code })
/**
 * The device token picks the answer. These are functions because the body of a `Response` can be
 * read only once.
 */
const devices: Record<string, () => Response> = {
  good: () => Response.json({ name: 'projects/kelvo/messages/1' }),
  gone: () => refused(404, [{ '@type': fcmError, errorCode: 'UNREGISTERED' }]),
  mangled: () => refused(400, [{ '@type': fcmError, errorCode: 'INVALID_ARGUMENT' }]),
  // It has the same error code as `mangled`, but the further detail blames the request and not the
  // token, so this device must not be named as dead.
  ours: () => refused(400, [{ '@type': fcmError, errorCode: 'INVALID_ARGUMENT' }, { '@type': badRequest }]),
  busy: () => new Response('', { status: 503 }),
}

function answerPushes() {
  return answerWith(({ url, body }) =>
    url.includes('token')
      ? Response.json({ access_token: 'abc', expires_in: 3600 })
      : devices[JSON.parse(body).message.token](),
  )
}

test('a push reaches each device, and the dead ones are named', async () => {
  const asked = answerPushes()
  const push = pushService()
  const message = { type: 'CHAT_MESSAGE', title: 'Ola', body: 'Cześć', data: { senderEmail: 'ola' }, sound: true }
  // `ours` and `busy` failed as well, but their tokens may still be good. Since `good` was
  // reached, the busy one does not make the whole call fail.
  expect(await push.send(['good', 'gone', 'mangled', 'ours', 'busy'], message)).toEqual(['gone', 'mangled'])

  // Leaves out the request for the access token.
  const sent = asked.filter(({ url }) => url === 'https://fcm.googleapis.com/v1/projects/kelvo/messages:send')
  expect(sent).toHaveLength(5)
  expect(sent[0].headers.get('authorization')).toBe('Bearer abc')
  expect(JSON.parse(sent[0].body).message).toEqual({
    token: 'good',
    notification: { title: 'Ola', body: 'Cześć' },
    data: { senderEmail: 'ola', type: 'CHAT_MESSAGE' },
    android: { notification: { sound: 'default' } },
    apns: { payload: { aps: { sound: 'default' } } },
  })
})

test('a push takes no more than the gateway lets through, however long its texts are', async () => {
  const asked = answerPushes()
  const longest = '€'.repeat(20_000)
  await pushService().send(['good'], { type: 'CALENDAR_REMINDER', title: longest, body: longest })
  // Counted in bytes: a '€' takes three in UTF-8, so each text starts with 60,000 and a limit in
  // characters would not do. The push is the last request, after the one for the access token.
  expect(Buffer.byteLength(asked.at(-1)!.body)).toBeLessThan(4096)
})

test('a push that reached nobody for a passing reason fails', async () => {
  answerPushes()
  const message = { type: 'X', title: 'a', body: 'b' }
  await expect(pushService().send(['busy'], message)).rejects.toMatchObject({ name: 'ProviderFailure', isBusy: true })
})
