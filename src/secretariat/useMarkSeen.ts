import { useEffect } from 'react'
import type { Stored } from '@/core/database/documents'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { db } from '@/platform/database'
import { usePageVisible } from '@/ui/usePageVisible'
import { markRequestSeen } from './requests'

/**
 * Notes that the adviser has seen the requests on his screen. In a hidden tab or behind the lock he has not: then the
 * second notice of an urgent one still has to reach him.
 */
export function useMarkSeen(requests: readonly Stored<SecretariatRequest>[], isUnlocked: boolean): void {
  const isVisible = usePageVisible()
  const unseen = requests.flatMap(({ id, seenAt }) => (seenAt ? [] : id)).join(' ')

  useEffect(() => {
    if (!isVisible || !isUnlocked || !unseen) return
    // Whatever fails is tried again with the next change of the list.
    for (const id of unseen.split(' ')) markRequestSeen(db, id).catch(() => {})
  }, [unseen, isVisible, isUnlocked])
}
