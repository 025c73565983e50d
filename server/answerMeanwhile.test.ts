/*
 * Runs the waiting server on a free port and sends it a page view, a health check and an app's
 * request, then ends it and asks for the same port again.
 */
import { expect, test } from 'vitest'
import { answerMeanwhile } from './answerMeanwhile'
import { freePort } from './freePort'

test('a server that is not ready says so to people, stays silent to the app, and then frees its port', async () => {
  const place = { PORT: await freePort(), HOST: '127.0.0.1' }
  const url = `http://127.0.0.1:${place.PORT}`
  const end = await answerMeanwhile(place)

  const page = await fetch(url, { headers: { accept: 'text/html' } })
  expect([page.status, page.headers.get('refresh')]).toEqual([503, '3'])
  expect(await page.text()).toContain('KELVO przygotowuje dane')
  expect((await fetch(`${url}/health`)).status).toBe(503)
  // The socket is destroyed, so `fetch` rejects instead of resolving with a status.
  await expect(fetch(`${url}/accounts/session`, { method: 'POST' })).rejects.toThrow()

  await end()
  expect(await freePort(place.PORT)).toBe(place.PORT)
})
