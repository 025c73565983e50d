import { anyOf, where } from '@/core/database/documents'
import type { Documents } from '../../database/contract'
import { noteRestore } from '../../lifecycle/lastRestore'
import type { Services } from '../../services'
import { jobQueueCollection, type QueuedWork } from './enqueue'
import { forEachMatching } from './forEachMatching'
import { type Job, sendsMessages } from './job'
import { latestSlot } from './schedule'
import { jobRunsCollection } from './clock'

/**
 * Once on a restored database, before any server runs on it. What waited to be sent may have gone out since the backup,
 * or to people who want nothing more by now: it is given up, and its senders are told. Gives how many messages waited.
 */
export async function dropWaitingMessages(
  services: Services,
  jobs: Record<string, Job>,
  now = new Date(),
): Promise<number> {
  const { documents, log } = services
  const messengers = Object.entries(jobs).filter(([, job]) => sendsMessages(job))
  let dropped = 0
  const isMessage = anyOf(...messengers.map(([name]) => where('job', '==', name)))
  await forEachMatching<QueuedWork>(
    documents,
    [jobQueueCollection],
    isMessage,
    async ({ id, job, payload, account }) => {
      await jobs[job]
        .giveUp?.({ ...services, now, payload, account, wasRestored: true })
        .catch((error: unknown) => log.error({ job, id, fault: String(error) }, 'nobody was told of an unsent message'))
      await documents.delete([jobQueueCollection, id])
      dropped++
    },
  )
  // Today's were sent on their day, whether or not the restored records still say so.
  for (const [name, job] of messengers) {
    const slot = job.isMessage && job.run && latestSlot(job, now)
    if (slot) await documents.set([jobRunsCollection, name], { slot })
  }
  await noteRestore(documents, { since: await lastMinuteOf(documents), until: now.toISOString() })
  return dropped
}

/** Some jobs run every minute, so the latest of them tells when the backup was made. */
async function lastMinuteOf(documents: Documents): Promise<string> {
  const runs = await documents.list<{ slot: string }>([jobRunsCollection])
  return runs.map(({ slot }) => slot).reduce((last, slot) => (slot.endsWith('Z') && slot > last ? slot : last), '')
}
