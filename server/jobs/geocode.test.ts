/*
 * Runs the geocoding job on a test server with a made-up geocoder and follows one lead through it.
 * A write to the lead queues the work, `workQueue` has the address located, and `place` reads back
 * what was stored.
 */
import { expect, onTestFinished, test } from 'vitest'
import { leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { Geocoder } from '../providers/contract'
import { startTestServer } from '../testing/startTestServer'
import { jobQueueCollection } from './frame/enqueue'

const path = leadPath('l')

async function start(geocoder?: Geocoder) {
  const server = await startTestServer(
    geocoder && { providers: { geocoder }, settings: { GEOCODER_URL: 'http://m.test' } },
  )
  onTestFinished(() => server.close())
  async function place() {
    const { lat, geocodeStatus } = (await server.documents.find<LeadFields>(path))!
    return [lat, geocodeStatus]
  }
  return { ...server, place }
}

test('the place follows the address, also one that is corrected while it is being located', async () => {
  const { documents, jobs, place } = await start({
    async locate(address) {
      // The address changes while its own lookup is under way, so the point with lat 6 is dropped;
      // the correction queues work that the same run still does.
      if (address === 'Gdansk') await documents.update(path, { address: 'Nigdzie' })
      return address === 'Nigdzie' ? null : { lat: address.length, lng: 1 }
    },
  })

  await documents.set(path, { address: 'Łódź' })
  await jobs.workQueue()
  expect(await place()).toEqual([4, 'ok'])

  await documents.update(path, { address: 'Gdansk' })
  // The write itself clears lat 4 and the status; with them left, `unlocatedAddress` would be
  // empty and nothing queued.
  expect(await place()).toEqual([undefined, undefined])
  await jobs.workQueue()
  expect(await place()).toEqual([undefined, 'nieznaleziony'])
})

test('without a geocoder nothing is queued, and the old place still goes with the old address', async () => {
  const { documents, place } = await start()
  await documents.set(path, { address: 'Łódź', lat: 51, lng: 19, geocodeStatus: 'ok' })
  await documents.update(path, { address: 'Kraków' })

  expect(await place()).toEqual([undefined, undefined])
  // Kraków has no place now, so only the lack of a geocoder keeps it out of the queue.
  expect(await documents.list([jobQueueCollection], [])).toEqual([])
})
