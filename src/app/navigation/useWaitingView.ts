import { useState } from 'react'
import { localDateKey } from '@/core/time/today'
import type { ViewId } from '@/core/views'
import { useNow } from '@/ui/useNow'
import type { Root } from '../root'

/**
 * The view that waits behind a client's card. Once a right was taken or a day has begun it no longer does, and is drawn
 * anew on the return: what it remembers may not be this person's to see, or is yesterday's.
 */
export function useWaitingView(root: Root): ViewId | null {
  const { openedFrom, visit, currentUserRole, user, myAssistantDelegations } = root
  const today = localDateKey(useNow())
  const served = myAssistantDelegations.map(({ bossUid, scope, intake }) => [bossUid, scope, intake])
  const basis = JSON.stringify([today, currentUserRole, user.orgId, user.strukturaId, served])
  const place = `${openedFrom} ${visit}`
  const [left, setLeft] = useState({ place, basis })
  if (left.place !== place) setLeft({ place, basis })

  return left.basis === basis ? openedFrom : null
}
