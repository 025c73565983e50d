import type { SessionUser } from '@/core/records/user'
import type { OwnProfile } from '../session/useOwnProfile'

export type Gate = 'start' | 'lockdown' | 'signup' | 'sms' | 'phone' | 'open'

export interface GateFacts extends Pick<OwnProfile, 'profileState'> {
  user: Pick<SessionUser, 'emailVerified' | 'isLegacyVerified' | 'smsActivationCode' | 'phone' | 'isGhost'>
  isLockdownActive: boolean
  phonePromptSkipped: boolean
}

/** The first gate that holds decides the screen. */
export function chooseGate({ user, profileState, isLockdownActive, phonePromptSkipped }: GateFacts): Gate {
  const isVerified = user.emailVerified || user.isLegacyVerified
  if (profileState === 'loading') return 'start'
  if (isLockdownActive) return 'lockdown'
  if (user.isGhost) return 'open'
  if (profileState === 'missing') return 'signup'
  if (!isVerified && user.smsActivationCode) return 'sms'
  if (isVerified && !phonePromptSkipped && !user.phone?.trim()) return 'phone'
  return 'open'
}
