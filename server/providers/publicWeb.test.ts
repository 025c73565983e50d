import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { isPublicAddress, publicWeb } from './publicWeb'

let server: Server
let port: number
beforeAll(async () => {
  server = createServer((request, response) => {
    const target = new URL(request.url!, 'http://any').searchParams.get('to')
    if (target) response.writeHead(302, { location: target }).end()
    else response.end('terms')
  })
  await new Promise<void>((done) => server.listen(0, '0.0.0.0', done))
  port = (server.address() as AddressInfo).port
})
afterAll(() => void server.close())

test.each([
  ['8.8.8.8', true],
  ['127.0.0.1', false],
  ['10.1.2.3', false],
  ['169.254.169.254', false],
  ['::ffff:192.168.0.1', false],
  ['::1', false],
  ['fd00::1', false],
])('%s is public: %s', (address, isPublic) => {
  expect(isPublicAddress(address)).toBe(isPublic)
})

test('nothing leads into our own network: no name, no number, no redirect, no other scheme', async () => {
  const only = (allowed: string) => publicWeb((ip) => ip === allowed)
  const at = (host: string, to = '') => `http://${host}:${port}/${to && `?to=${encodeURIComponent(to)}`}`
  const { body } = await only('127.0.0.1').fetch(at('127.0.0.1', at('localhost')))
  expect(String(body)).toBe('terms')

  const refused = [
    at('localhost'),
    at('127.0.0.1'),
    at('127.0.0.2', at('127.0.0.1')),
    at('127.0.0.2', 'file:///etc/passwd'),
  ]
  for (const address of [...refused, 'ftp://127.0.0.2/']) {
    await expect(only('127.0.0.2').fetch(address)).rejects.toThrow('public server')
  }
})
