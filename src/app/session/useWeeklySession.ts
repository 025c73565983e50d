import { useEffect } from 'react'
import { markWeeklyRelogin } from '@/auth/deviceMarks'
import { minutaMs } from '@/core/time/days'
import { handleLogout } from './handleLogout'
import { isSessionOverdue } from './sessionStart'

/** Asks for the password again after a week. The sign-in screen says why. */
export function useWeeklySession(applies: boolean): void {
  useEffect(() => {
    if (!applies) return
    function check() {
      if (!isSessionOverdue()) return
      markWeeklyRelogin()
      void handleLogout()
    }
    check()
    const timer = setInterval(check, minutaMs)
    return () => clearInterval(timer)
  }, [applies])
}
