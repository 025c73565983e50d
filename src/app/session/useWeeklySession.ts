import { useEffect } from 'react'
import { minutaMs } from '@/core/time/days'
import { holdsUnsavedText } from '@/ui/unsavedDraft'
import { handleLogout } from './handleLogout'
import { isSessionOverdue } from './sessionStart'

/** For whoever is writing just then. A draft that was left lying holds the session no longer than that. */
const patienceMs = 60 * minutaMs

/** Asks for the password again after a week. The sign-in screen says why. */
export function useWeeklySession(applies: boolean): void {
  useEffect(() => {
    if (!applies) return
    function check() {
      if (!isSessionOverdue()) return
      if (holdsUnsavedText() && !isSessionOverdue(Date.now() - patienceMs)) return
      void handleLogout({ reason: 'weekly' })
    }
    check()
    const timer = setInterval(check, minutaMs)
    return () => clearInterval(timer)
  }, [applies])
}
