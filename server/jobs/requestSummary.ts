// In the evening an adviser hears how many matters still wait for him.
import { allOf, where } from '@/core/database/documents'
import { secretariatRequestsCollection, userPath } from '@/core/database/paths'
import type { SecretariatRequest } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { warsawDateInDays } from '@/core/time/today'
import { isNotGone } from '../lifecycle/lifecycle'
import { pushTo } from '../pushTo'
import { sayTo } from '../say'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

export default job<{ bossUid: string; count: number }>({
  tellsPeople: true,
  at: ['18:00'],
  async run({ documents, now }) {
    const waiting = new Map<string, number>()
    const isOpen = allOf(
      where('status', '==', 'open'),
      where('createdAt', '>=', warsawDateInDays(-365, now)),
      isNotGone,
    )
    await forEachMatching<SecretariatRequest>(
      documents,
      [secretariatRequestsCollection],
      isOpen,
      async ({ bossUid, urgency }) => {
        if (urgency !== 'urgent') waiting.set(bossUid, (waiting.get(bossUid) ?? 0) + 1)
      },
    )
    return (last) => {
      for (const [bossUid, count] of waiting) enqueue(last, 'requestSummary', { bossUid, count })
    }
  },
  async work(services) {
    const { bossUid, count } = services.payload
    const boss = await services.documents.find<UserProfile>(userPath(bossUid))
    const t = sayTo(boss)
    await pushTo(services, boss, {
      type: 'SECRETARIAT_SUMMARY',
      title: t('server.push.requestSummary'),
      body: t('server.push.requestsWaiting', { count: String(count) }),
    })
  },
})
