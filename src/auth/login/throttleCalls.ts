// The sign-in limits wrong passwords by itself; these calls only accompany it, and none of them can stop one.
import { callFunction } from '@/platform/callFunction'

const patienceMs = 5000

interface LoginAllowance {
  blocked: boolean
  retryAfterSeconds: number
}

export function fetchLoginAllowed(email: string): Promise<Partial<LoginAllowance>> {
  const options = { withoutSignIn: true, signal: AbortSignal.timeout(patienceMs) }
  return callFunction<LoginAllowance>('checkLoginAllowed', { email }, options).then(
    ({ answer }) => answer,
    () => ({}),
  )
}

export function reportFailedLogin(email: string): void {
  callFunction('recordFailedLogin', { email }, { withoutSignIn: true }).catch(() => {})
}

export function resetFailedLogins(email: string): void {
  callFunction('resetLoginAttempts', { email }).catch(() => {})
}
