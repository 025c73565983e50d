import { connect, type Socket } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { drawioFolder } from '@/core/drawio'
import { startTestServer, type TestServer } from '../testing/startTestServer'

let server: TestServer
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test.each([
  ['index.html', 'iframe', 200],
  ['js/PreConfig.js', 'script', 200],
  ['resources/dia_pl.txt', 'empty', 200],
  ['index.html', 'document', 404],
  ['js/open.js', 'script', 404],
  ['package.json', 'empty', 404],
  ['img/%2e%2e/package.json', 'empty', 404],
  ['img/..%2fpackage.json', 'empty', 404],
  ['img/missing.svg', 'image', 404],
])('%s asked for as %s gives %i', async (path, destination, status) => {
  const { statusCode, headers } = await server.app.inject({
    url: `${drawioFolder}${path}`,
    headers: { 'sec-fetch-dest': destination },
  })
  expect(statusCode).toBe(status)
  if (status === 200)
    expect(headers['content-security-policy']).toContain("default-src 'none'; script-src 'self' 'sha256-")
})

test('a stranger who asks again and again and never reads on takes no memory', async () => {
  const before = process.memoryUsage().arrayBuffers
  const ask = () =>
    new Promise<Socket>((resolve) => {
      const line = connect(Number(new URL(server.url).port), '127.0.0.1')
      line.write(`GET ${drawioFolder}js/app.min.js HTTP/1.1\r\nHost: kelvo\r\n\r\n`)
      line.once('readable', () => resolve(line))
    })
  const lines = await Promise.all(Array.from({ length: 50 }, ask))
  const taken = process.memoryUsage().arrayBuffers - before
  lines.forEach((line) => line.destroy())
  expect(taken).toBeLessThan(50_000_000)
})
