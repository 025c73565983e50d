// Tells the assistants of a new task: of an urgent one aloud, of one without hurry not at all.
import { officeTasksCollection, userPath } from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import type { OfficeTask } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { reach } from '../reach'
import { sayTo } from '../say'
import { assistantUidsOf } from '../secretariat/assistantUidsOf'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const followTasks: Follower<OfficeTask> = {
  collection: officeTasksCollection,
  copyFormat: null,
  tellsPeople: true,
  follow({ id, before, after }, tx, authorUid) {
    if (!before && after?.status === 'open' && after.priority !== 'low')
      enqueue(tx, 'taskNotifier', { taskId: id }, undefined, authorUid)
  },
}

export default job<{ taskId: string; uid?: string }>({
  followers: [followTasks],
  tellsPeople: true,
  async work(services) {
    const { account, documents, now, payload } = services
    const { taskId, uid } = payload
    const path = [officeTasksCollection, taskId]
    const task = await documents.find<OfficeTask>(path)
    if (task?.status !== 'open') return
    if (!uid) {
      if (task.notifiedAt) return
      const assistants = task.assistantUid ? [task.assistantUid] : await assistantUidsOf(documents, task.bossUid, now)
      // One phone that cannot be reached must not have the others ring again.
      return documents.batch((batch) => {
        for (const assistant of assistants)
          enqueue(batch, 'taskNotifier', { taskId, uid: assistant }, undefined, account)
        batch.update(path, { notifiedAt: nowIso(now) })
      })
    }
    const assistant = await documents.find<UserProfile>(userPath(uid))
    const adviser = await documents.find<UserProfile>(userPath(task.bossUid))
    const isUrgent = task.priority === 'urgent'
    const message = {
      type: 'OFFICE_TASK',
      title: sayTo(assistant)('server.push.newTask', { name: senderName(adviser) }),
      body: task.title,
      data: { taskId },
      sound: isUrgent,
    }
    const ways = { leadId: task.leadId, causedBy: account, isShown: true, isQuiet: !isUrgent } as const
    await reach(services, assistant, message, ways)
  },
})
