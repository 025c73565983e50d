import { useEffect } from 'react'
import { pruneAdvice } from '@/voice/advice/keptAdvice'
import { openDailyCoach } from '@/voice/advice/openDailyCoach'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'
import isMorningBriefingOpen from '../windows/morningBriefing.when'

/** The coach never covers another window, an open card or the guide, and never takes the keyboard from somebody who writes. */
function isScreenFree(root: Root): boolean {
  const isAway = ['idle', 'locked'].includes(root.lock.status)
  if (isAway || root.expandedLeadId || root.isGuideOpen || root.isGuideMenuOpen || isMorningBriefingOpen(root))
    return false
  return !document.querySelector('[role=dialog], [role=alertdialog], input:focus, textarea:focus')
}

export default function MorningCoach({ root }: BinderProps) {
  const { uid } = root.user
  const hasLeads = root.leadsLoaded && root.ownLeads.length > 0
  const actions = useActions(root, {
    isScreenFree,
    getLeads: ({ ownLeads }: Root) => ownLeads,
    show: ({ setIsDailyCoachOpen }: Root) => setIsDailyCoachOpen(true),
  })

  useEffect(() => pruneAdvice(), [])
  useEffect(() => {
    if (!hasLeads) return
    const leaving = new AbortController()
    void openDailyCoach({ uid, ...actions }, leaving.signal)
    return () => leaving.abort()
  }, [uid, hasLeads, actions])

  return null
}
