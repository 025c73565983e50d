import { useEffect } from 'react'
import { pruneAdvice } from '@/voice/advice/keptAdvice'
import { openDailyCoach } from '@/voice/advice/openDailyCoach'
import { isScreenFree } from '../derived/freeScreen'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'
import isMorningBriefingOpen from '../windows/morningBriefing.when'

/** The coach also gives way to the briefing. */
const isFreeForCoach = (root: Root) => !isMorningBriefingOpen(root) && isScreenFree(root)

export default function MorningCoach({ root }: BinderProps) {
  const { uid } = root.user
  const hasLeads = root.leadsLoaded && root.ownLeads.length > 0
  const actions = useActions(root, {
    isScreenFree: isFreeForCoach,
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
