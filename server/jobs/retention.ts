import { msPerDay } from '@/core/time/days'
import { limitTo, where } from '@/core/database/documents'
import { outboxCollection } from '../providers/outbox'
import { job } from './frame/job'

const chatFileDays = 30

/** Removes what may not be kept any longer. Often, because codes must leave the outbox after ten minutes. */
export default job({
  every: { minutes: 5 },
  async run({ accounts, documents, counters, files, now }) {
    for (const [collection, until] of [
      [outboxCollection, 'keepUntil'],
      ['zone_sessions', 'validUntil'],
    ]) {
      const spent = await documents.list([collection], [where(until, '<=', now.getTime()), limitTo(500)])
      await documents.batch((batch) => spent.forEach(({ id }) => batch.delete([collection, id])))
    }
    await counters.removeSpent()
    await accounts.removeSpent()
    await files.deleteAll('chat_files/', new Date(now.getTime() - chatFileDays * msPerDay))
  },
})
