// Orders the tasks that advisers want again and again.
import { where } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { isRecurringDue, taskFromTemplate } from '@/core/newOfficeTask'
import { officeRecurringCollection, officeTasksCollection } from '@/core/paths'
import type { RecurringTaskTemplate } from '@/core/records/office'
import { warsawToday } from '@/core/time/today'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

export default job({
  at: ['06:00'],
  async run({ documents, now }) {
    const isActive = where('active', '==', true)
    await forEachMatching<RecurringTaskTemplate>(documents, [officeRecurringCollection], isActive, async ({ id }) => {
      const path = [officeRecurringCollection, id]
      await documents.transaction(async (tx) => {
        const template = await tx.find<RecurringTaskTemplate>(path)
        if (!template || !isRecurringDue(template, now)) return
        tx.create([officeTasksCollection, newId()], taskFromTemplate(template, now))
        tx.update(path, { lastRunDate: warsawToday(now) })
      })
    })
  },
})
