/*
 * Adds up how many kilobytes the server sends before the sign-in screen shows, once for each
 * encoding. A browser first loads the page and notes the addresses it asks for; then each address
 * is fetched again from this process with the encoding under test. The server has to run until the
 * last of these requests has ended.
 */
import { startTestServer } from '@server/testing/startTestServer'
import { desktop, launchBrowser } from '../tests/support/browser'
import type { Figure } from './support/runAll'

/** Browsers ask for Brotli only over https and on localhost; everywhere else they get gzip. */
const encodings = ['br', 'gzip']

/** What a browser with an empty cache asks for before the sign-in screen shows, fonts and pictures apart. */
async function addressesBeforeSignIn(url: string): Promise<string[]> {
  const browser = await launchBrowser()
  try {
    const page = await browser.newPage(desktop)
    const addresses = new Set<string>()
    // Listens before the navigation starts, or the page's own address would be missing.
    page.on('request', (request) => {
      if (!['font', 'image'].includes(request.resourceType())) addresses.add(request.url())
    })
    await page.goto(url)
    await page.getByRole('button', { name: 'Zaloguj się', exact: true }).waitFor()
    return [...addresses]
  } finally {
    await browser.close()
  }
}

async function bytesSent(address: string, encoding: string): Promise<number> {
  const response = await fetch(address, { headers: { 'accept-encoding': encoding } })
  const unpacked = await response.arrayBuffer()
  // fetch has already unpacked the body, so the packed size is taken from the header. Without that
  // header the unpacked length counts.
  return Number(response.headers.get('content-length') ?? unpacked.byteLength)
}

export default async function signInBytes(): Promise<Figure[]> {
  const server = await startTestServer({ clientFolder: `${process.env.TEST_BUILD_DIR}/client` })
  try {
    const addresses = await addressesBeforeSignIn(server.url)
    // The await keeps `finally` from closing the server while requests are still running.
    return await Promise.all(
      encodings.map(async (encoding) => {
        const sizes = await Promise.all(addresses.map((address) => bytesSent(address, encoding)))
        const kilobytes = sizes.reduce((sum, size) => sum + size) / 1000
        return {
          what: `fetched before the sign-in screen shows, ${encoding}`,
          figure: `${kilobytes.toFixed(1)} KB in ${addresses.length} requests`,
          aim: 'under 150 KB',
        }
      }),
    )
  } finally {
    await server.close()
  }
}
