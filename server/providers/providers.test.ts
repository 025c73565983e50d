import { createServer } from 'node:net'
import { afterEach, expect, test, vi } from 'vitest'
import { aiModels } from '@/core/ai/aiText'
import { emptyBlock, renderEmailHtml } from '@/core/email/renderEmailHtml'
import { readSettings } from '../settings'
import { aiModel, chooseModel } from './ai/aiModel'
import { NotConfigured } from './contract'
import { mailText } from './mailText'
import { mailServer } from './messages'

afterEach(() => vi.unstubAllGlobals())

const both = { AI_KEY_ANTHROPIC: 'a', AI_KEY_GEMINI: 'g' }
const question = { contents: [{ role: 'user' as const, text: 'Ile?' }], json: true }

test.each([
  [both, { model: aiModels.fast }, aiModels.fast],
  [{ ...both, AI_MODEL_MAP: `${aiModels.fast}=gemini-mine` }, { model: aiModels.fast }, 'gemini-mine'],
  [{ ...both, AI_DEFAULT_MODEL: 'gemini-mine' }, { model: 'claude-most-expensive' }, 'gemini-mine'],
  [{ AI_KEY_GEMINI: 'g' }, { vendor: 'anthropic', model: 'claude-haiku-4-5-20251001' }, 'gemini-3-flash-preview'],
])('with %j the wish %j is served by %s', (environment, wish, model) => {
  expect(chooseModel(readSettings(environment), wish).model).toBe(model)
})

test('without a key nothing is invented', async () => {
  await expect(aiModel(readSettings({})).generate(question)).rejects.toBeInstanceOf(NotConfigured)
})

test.each([
  ['AI_KEY_ANTHROPIC', { content: [{ text: '```json\n{"a":1}\n```' }] }],
  ['AI_KEY_GEMINI', { candidates: [{ content: { parts: [{ text: '{"a"' }, { text: ':1}' }] } }] }],
])('the answer behind %s is pure JSON', async (key, answer) => {
  vi.stubGlobal('fetch', async () => Response.json(answer))
  expect((await aiModel(readSettings({ [key]: 'k' })).generate(question)).text).toBe('{"a":1}')
})

test.each([
  [429, true],
  [401, false],
])('a vendor answering %i is busy: %s', async (status, isBusy) => {
  vi.stubGlobal('fetch', async () => new Response('', { status }))
  await expect(aiModel(readSettings(both)).generate(question)).rejects.toMatchObject({
    name: 'ProviderFailure',
    isBusy,
  })
})

test.each([
  ['421 Try again later', true],
  ['554 No mail from you', true],
  ['', true],
])('a mail server that greets with "%s" may take the mail later: %s', async (greeting, isBusy) => {
  const line = createServer((socket) => {
    socket.on('error', () => {})
    if (greeting) socket.end(`${greeting}\r\n`)
  })
  await new Promise<void>((resolve) => line.listen(0, '127.0.0.1', resolve))
  const { port } = line.address() as { port: number }
  const SMTP_URL = `smtp://127.0.0.1:${port}/?connectionTimeout=500`
  const send = () => mailServer(readSettings({ SMTP_URL }))?.send({ to: 'a@b.pl', subject: '', html: '' })
  await expect(send()).rejects.toMatchObject({ name: 'ProviderFailure', isBusy })
  line.close()
  await expect(send()).rejects.toMatchObject({ isBusy: true })
})

test('a mail without its HTML still has its words and addresses', () => {
  const html = renderEmailHtml(
    {
      subject: 'Oferta',
      mainHeadline: 'Ania &amp; Jan',
      brandName: 'Biuro',
      blocks: [
        { ...emptyBlock('text'), content: 'Dzień dobry,<br />mam <b>ofertę</b>.' },
        { ...emptyBlock('image'), url: 'https://a.pl/i.png', alt: 'Nasz dom' },
        { ...emptyBlock('button'), text: 'Umów się', url: 'https://a.pl/t?a=1&b=2' },
      ],
    },
    { unsubscribeUrl: 'https://a.pl/u' },
  )
  expect(mailText(html).split(/\n+/)).toEqual([
    'Biuro',
    'Ania & Jan',
    'Dzień dobry,',
    'mam ofertę.',
    'Nasz dom',
    'Umów się: https://a.pl/t?a=1&b=2',
    'Wypisz się z listy: https://a.pl/u',
  ])
  expect(mailText('<p>Link: <a href="https://a.pl/o/1">https://a.pl/o/1</a></p>')).toBe('Link: https://a.pl/o/1')
})
