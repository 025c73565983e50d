import { useEffect, useEffectEvent, useRef } from 'react'
import { isSuperAdminEmail } from '@/core/people/roles'
import { fetchPresence, statusPollIntervalMs } from '@/messaging/presence'
import { db } from '@/platform/database'
import type { Root } from '../root'

/** Who is online, for as long as somebody looks at the messenger, the console or the administrator's panel. */
export function useStatusPoll({ user, view, isChatOpen, setPresenceData }: Root): void {
  const isConsole = view === 'super_admin_dashboard'
  const isWanted = isChatOpen || isConsole || view === 'admin_panel'
  const hasAll = useRef(false)

  const ask = useEffectEvent(async () => {
    if (document.hidden) return
    const superAdmin = isSuperAdminEmail(user.email) && !user.isGhost
    const pelna = superAdmin && isConsole && !hasAll.current
    try {
      const seen = await fetchPresence(db, { orgId: user.orgId, superAdmin, pelna })
      if (pelna) hasAll.current = true
      setPresenceData((known) => ({ ...known, ...seen }))
    } catch (error) {
      console.warn('(Statusy) baza odrzuciła zapytanie o statusy:', error)
    }
  })

  useEffect(() => {
    if (!isWanted) return
    void ask()
    const timer = setInterval(() => void ask(), statusPollIntervalMs)
    return () => clearInterval(timer)
  }, [isWanted, isConsole])
}
