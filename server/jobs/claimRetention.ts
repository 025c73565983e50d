import { lataPrzechowaniaDanych } from '@/core/claims/claimKinds'
import { allOf, anyOf, where } from '@/core/database/documents'
import { claimsCollection } from '@/core/database/paths'
import { addYearsIso } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import { eraseMatching } from '../lifecycle/eraseRecords'
import { job } from './frame/job'

/** Removes personal claims whose time is up: the closed on the day that they name, the deleted as long after deletion. */
export default job({
  at: ['03:00'],
  async run({ documents, files, store, now }) {
    const today = warsawToday(now)
    const isOverdue = allOf(where('usunacDanePo', '>', ''), where('usunacDanePo', '<', today))
    const isLongDeleted = allOf(
      where('osobowa', '==', true),
      where('deleted', '==', true),
      where('zamknietoAt', '>', ''),
      where('zamknietoAt', '<', addYearsIso(today, -lataPrzechowaniaDanych)),
    )
    await eraseMatching({ documents, files, store }, [claimsCollection], anyOf(isOverdue, isLongDeleted))
  },
})
