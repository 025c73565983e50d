import { useRef, useState } from 'react'
import { serverTime } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { directorViewsCollection } from '@/core/database/paths'
import { minutaMs } from '@/core/time/days'
import { errorMessage } from '@/core/texts/userError'
import { addDocument, db } from '@/platform/database'

interface Director {
  uid: string
  email: string
}

/** Notes in an office's journal whose card its director opens; the same client's at most once a minute. */
export function useDirectorVisits({ uid, email }: Director, orgId: string) {
  const noted = useRef(new Map<string, number>())
  const [hasFailed, setHasFailed] = useState(false)

  async function noteVisit(leadId: string) {
    const now = Date.now()
    if (now - (noted.current.get(leadId) ?? -Infinity) < minutaMs) return
    noted.current.set(leadId, now)
    try {
      const visit = { orgId, leadId, dyrektorUid: uid, dyrektorEmail: toLowerTrimmed(email), kiedy: serverTime() }
      await addDocument(db, [directorViewsCollection], visit)
      setHasFailed(false)
    } catch (error) {
      // The next look tries again.
      noted.current.delete(leadId)
      console.warn('[Struktura] wpis do dziennika wglądu:', errorMessage(error))
      setHasFailed(true)
    }
  }

  return { noteVisit, hasFailed }
}
