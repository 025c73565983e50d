import { useEffect, useState } from 'react'
import type { Account } from '@/core/people/accountWords'
import { reloadAccount } from '@/platform/accounts'

const recheckMs = 5000

/** Whether the office demands a second factor that the person lacks. He may set it up on any device. */
export function useTwoFactorRecheck(account: Account, isDemanded: boolean): boolean {
  const [hasFactor, setHasFactor] = useState(account.secondFactors.length > 0)

  useEffect(() => {
    if (!isDemanded) return
    const check = () =>
      reloadAccount().then(
        ({ secondFactors }) => setHasFactor(secondFactors.length > 0),
        (error: unknown) => console.warn('Nie udało się sprawdzić stanu 2FA:', error),
      )
    void check()
    if (hasFactor) return
    const timer = setInterval(check, recheckMs)
    return () => clearInterval(timer)
  }, [isDemanded, hasFactor])

  return isDemanded && !hasFactor
}
