import { expect, onTestFinished, test } from 'vitest'
import { httpLink, presentAddress } from '@/core/texts/links'
import { startTestServer } from '../testing/startTestServer'
import { fileAddress } from './fileAddress'

test('after a move to another address, and one more, stored files open under the present one', async () => {
  const startAt = async (PUBLIC_URL: string, DATABASE_URL?: string) => {
    const server = await startTestServer({ settings: { TEST_PROVIDERS: '0', PUBLIC_URL, DATABASE_URL } })
    onTestFinished(() => server.close())
    return server
  }
  const first = await startAt('http://10.0.0.5:3000')
  const url = fileAddress(first.settings, await first.files.save('documents/biuro/k/polisa.pdf', Buffer.from('x')))
  const path = url.slice('http://10.0.0.5:3000'.length)
  const outside = `https://towarzystwo.example/files/${'k'.repeat(32)}/owu.pdf`
  await first.documents.set(['klienci', 'k'], { documents: [{ url }], notes: `Warunki: "${outside}", http://…${path}` })
  // As an earlier version has left it.
  await first.pool.query('drop table public_addresses')

  for (const address of ['https://biuro.example/kelvo', 'https://nowe.example']) {
    await startAt(address, first.databaseUrl)
    expect(httpLink(url)).toBe(address + path)
    expect(httpLink(outside)).toBe(outside)
  }
  expect(presentAddress('https://biuro.example/kelvo/i/mail_assets_agents/u/logo.png')).toBe(
    'https://nowe.example/i/mail_assets_agents/u/logo.png',
  )
  expect(presentAddress('https://biuro.example/kelvo/oferta')).toBe('https://biuro.example/kelvo/oferta')
})
