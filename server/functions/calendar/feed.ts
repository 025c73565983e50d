import { where } from '@/core/database/documents'
import { Turns } from '../../database/writing/Turns'
import { shareRuns } from '../../shareRuns'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { type FeedLink, feedLinkPath, feedLinksCollection } from './sharing/feedLinks'
import { iCalendar } from './sharing/iCalendar'
import { maySendOut, sharedEvents } from './sharing/sharedEvents'
import { digestOf } from './sharing/tokens'

const share = shareRuns<string>()
const turns = new Turns()

/** A person's calendar for whoever holds his link. */
export default serverFunction({
  method: 'GET',
  route: '/kalendarz/:token.ics',
  caller: 'anyone',
  // A calendar service reads for all its users from a few addresses.
  throttle: perHour(1200),
  async handle({ documents, params }) {
    const [link] = await documents.list<FeedLink>(
      [feedLinksCollection],
      [where('tokenHash', '==', digestOf(params.token))],
    )
    if (!link || !(await maySendOut(documents, link))) return new Response(null, { status: 404 })

    const now = new Date()
    // A long one takes seconds, and colleagues may have filled it.
    const text = await share(link.tokenHash, () =>
      turns.take(['feed'], async () => iCalendar(await sharedEvents(documents, link, now), now)),
    )
    await documents.update(feedLinkPath(link.uid), { ostatniOdczyt: now.toISOString() })
    return new Response(text, { headers: { 'content-type': 'text/calendar; charset=utf-8' } })
  },
})
