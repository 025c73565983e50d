import { useEffect, useEffectEvent } from 'react'
import type { SessionUser } from '@/core/records/user'
import { writePresence } from '@/messaging/presence'
import { db } from '@/platform/database'

const firstBeatMs = 10_000
const beatMs = 180_000

/** Tells the colleagues that the person is here. A visitor leaves no trace in somebody else's name. */
export function useHeartbeat({ email, name, displayName, avatarUrl, orgId, isGhost }: SessionUser, isOnline: boolean) {
  const beat = useEffectEvent(() => {
    if (document.hidden || !isOnline) return
    writePresence(db, { email, name: name || displayName || email, avatarUrl: avatarUrl ?? null, orgId }).catch(
      (error: unknown) => console.warn('Cichy błąd Heartbeat:', error),
    )
  })

  useEffect(() => {
    if (isGhost) return
    const first = setTimeout(() => beat(), firstBeatMs)
    const later = setInterval(() => beat(), beatMs)
    return () => {
      clearTimeout(first)
      clearInterval(later)
    }
  }, [isGhost])
}
