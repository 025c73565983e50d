// Reminds an adviser and his assistants of a hard deadline on the days that it names.
import { where } from '@/core/database/documents'
import { hardDeadlinesCollection, userPath } from '@/core/paths'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { UserProfile } from '@/core/records/user'
import { translate } from '@/core/text'
import { daysBetweenIso } from '@/core/time/days'
import { dataPL } from '@/core/time/formatDates'
import { warsawToday } from '@/core/time/today'
import { pushTo } from '../pushTo'
import { assistantUidsOf } from '../secretariat/assistantUidsOf'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

/** The reminder that goes out today. */
function stepDue({ status, date, steps, remindersSent }: HardDeadline, now: Date): number | undefined {
  const days = daysBetweenIso(date, warsawToday(now))
  if (status !== 'active' || days === null || !steps?.includes(days) || remindersSent?.includes(days)) return
  return days
}

export default job<{ deadlineId: string; days: number }>({
  at: ['08:00'],
  async run({ documents, now }) {
    const isActive = where('status', '==', 'active')
    await forEachMatching<HardDeadline>(documents, [hardDeadlinesCollection], isActive, async (found) => {
      if (stepDue(found, now) === undefined) return
      const path = [hardDeadlinesCollection, found.id]
      await documents.transaction(async (tx) => {
        const deadline = await tx.find<HardDeadline>(path)
        const days = deadline ? stepDue(deadline, now) : undefined
        if (!deadline || days === undefined) return
        tx.update(path, { remindersSent: [...(deadline.remindersSent ?? []), days] })
        enqueue(tx, 'deadlineReminders', { deadlineId: found.id, days })
      })
    })
  },
  async work(services) {
    const { documents, now, payload } = services
    const deadline = await documents.find<HardDeadline>([hardDeadlinesCollection, payload.deadlineId])
    if (deadline?.status !== 'active') return
    const { ownerUid, title, leadName, date } = deadline
    const days = String(payload.days)
    for (const uid of new Set([ownerUid, ...(await assistantUidsOf(documents, ownerUid, now))])) {
      await pushTo(services, await documents.find<UserProfile>(userPath(uid)), {
        type: 'HARD_DEADLINE',
        title:
          payload.days === 1 ? translate('server.push.deadlineTomorrow') : translate('server.push.deadline', { days }),
        body: [title, leadName, dataPL(date)].filter(Boolean).join(' · '),
        data: { deadlineId: payload.deadlineId },
        sound: true,
      })
    }
  },
})
