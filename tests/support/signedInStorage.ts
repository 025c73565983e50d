import type { SignedIn } from '@/core/people/accountWords'
import { dzisIso } from '@/core/time/today'

/** The local storage of a device on which somebody has just signed in and has seen what opens by itself once a day. */
export function signedInStorage(session: SignedIn, now = new Date()): Record<string, string> {
  const moment = String(now.getTime())
  return {
    kelvo_session: JSON.stringify(session),
    kelvo_last_password_login: moment,
    kelvo_last_unlock: moment,
    kelvo_biom_prompt_dismissed: '1',
    lastBriefingDate: now.toDateString(),
    [`kelvo_coach_shown_${session.account.uid}_${dzisIso(now)}`]: '1',
  }
}
