import { useEffect } from 'react'
import type { Account } from '@/core/people/accountWords'
import type { AutoLockState } from '@/auth/useAutoLock'
import { setAiDisabledHandler } from '@/platform/aiFlags'
import { setAiToast } from '@/ui/aiToast'
import { useTwoFactorRecheck } from '../gates/useTwoFactorRecheck'
import { useSystemConfig } from '../listeners/useSystemConfig'
import { joined } from '../state/joined'
import { useByValue } from '../state/useByValue'
import { useTheme } from '../useTheme'
import { askAndLogOut } from './askAndLogOut'
import { mergeUser } from './mergeUser'
import { standingOf } from './standingOf'
import { useConnection } from './useConnection'
import { useKeptLanguage } from './useKeptLanguage'
import { useOffice } from './useOffice'
import { useOwnProfile } from './useOwnProfile'
import { useWeeklySession } from './useWeeklySession'

export type Session = ReturnType<typeof useSession>

/** Who is signed in, in which office, and what stands between him and the main interface. */
export function useSession(account: Account, lock: AutoLockState) {
  const { profile, profileState } = useOwnProfile(account)
  // By value: the server's answer to a write repeats what the write has shown already.
  const user = useByValue(mergeUser(account, profile))
  const office = useOffice(user.orgId)
  const standing = standingOf(user, account)
  const isExempt = standing.isOwner || standing.isGhostMode

  useKeptLanguage(user, profileState === 'found' && !user.isGhost)
  useWeeklySession(profileState === 'found' && !isExempt)
  useEffect(() => {
    setAiDisabledHandler(setAiToast)
    return () => setAiDisabledHandler(null)
  }, [])

  return joined(standing, useTheme(user), {
    /** Live: a write to the profile shows here at once. */
    user,
    profileState,
    /** Live too. */
    currentOrgData: office,
    isOnline: useConnection(setAiToast),
    isLockdownActive: useSystemConfig(account.email),
    twoFactorRequired: useTwoFactorRecheck(account, office?.require2FA === true && !isExempt),
    lock,
    /** For what takes it from the root. New code imports it. */
    setAiToast,
    handleLogout: askAndLogOut,
  })
}
