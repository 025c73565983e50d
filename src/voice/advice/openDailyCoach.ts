import type { Lead } from '@/core/records/lead'
import { hasAi } from '@/core/settings'
import { isAiFunctionEnabled } from '@/platform/aiFlags'
import { pause } from '@/platform/pause'
import { askOnce } from './askOnce'
import { coachKey, keptAnswer, markCoachShown, wasCoachShownToday } from './keptAdvice'
import { loadDailyCoach } from './loadDailyCoach'

const breathMs = 3000

interface Deps {
  uid: string
  getLeads: () => readonly Lead[]
  isScreenFree: () => boolean
  show: () => void
}

/**
 * Opens the coach by itself, once a day. It asks first and opens only with an answer in hand,
 * so nobody's day begins with an error about an AI that is missing, switched off or out of reach.
 */
export async function openDailyCoach({ uid, getLeads, isScreenFree, show }: Deps, signal: AbortSignal): Promise<void> {
  const isStillDue = () => !signal.aborted && !wasCoachShownToday(uid)
  await pause(breathMs)
  if (!hasAi || !isStillDue() || !isAiFunctionEnabled('asystent')) return

  const key = coachKey(uid)
  const answer = keptAnswer(key) ?? (await askOnce(key, () => loadDailyCoach(getLeads()))).answer
  if (!answer) return markCoachShown(uid)

  while (isStillDue() && !isScreenFree()) await pause(breathMs)
  if (!isStillDue()) return
  markCoachShown(uid)
  show()
}
