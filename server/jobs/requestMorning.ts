// What was asked at night and could wait rings when the day begins.
import { allOf, where } from '@/core/database/documents'
import { secretariatRequestsCollection } from '@/core/database/paths'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { warsawDateInDays } from '@/core/time/today'
import { isNotGone } from '../lifecycle/lifecycle'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

export default job({
  at: ['07:00'],
  async run({ documents, now }) {
    const isOpen = allOf(where('status', '==', 'open'), where('createdAt', '>=', warsawDateInDays(-3, now)), isNotGone)
    await forEachMatching<SecretariatRequest>(
      documents,
      [secretariatRequestsCollection],
      isOpen,
      async ({ id, notifyFailed }) => {
        if (notifyFailed !== 'quiet_hours') return
        const path = [secretariatRequestsCollection, id]
        await documents.transaction(async (tx) => {
          if ((await tx.find<SecretariatRequest>(path))?.notifyFailed !== 'quiet_hours') return
          tx.update(path, { notifyFailed: null })
          enqueue(tx, 'requestNotifier', { requestId: id, isNudge: false })
        })
      },
    )
  },
})
