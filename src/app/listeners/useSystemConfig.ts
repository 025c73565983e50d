import { useEffect } from 'react'
import { systemConfigPath } from '@/core/database/paths'
import type { SystemConfig } from '@/core/records/systemConfig'
import { isSuperAdminEmail } from '@/core/people/roles'
import { outlivesPage, readStored, writeStored } from '@/platform/deviceStore'
import { leaveUnasked } from '@/ui/unsavedDraft'
import { useDocument } from '@/ui/useLive'

const lastReloadKey = 'login_timestamp'
const graceMs = 5000

/** Follows a forced refresh, and tells whether the lockdown holds for this person. */
export function useSystemConfig(email: string): boolean {
  const { record: config } = useDocument<SystemConfig>(systemConfigPath())
  const orderedAt = config?.lastForceRefresh?.toMillis()

  useEffect(() => {
    if (!orderedAt || !takeForcedRefresh(orderedAt)) return
    leaveUnasked()
    location.reload()
  }, [orderedAt])

  return config?.lockdown === true && !isSuperAdminEmail(email)
}

/** True once for each order: also on a device whose clock is slow, and never where it could not be remembered. */
export function takeForcedRefresh(orderedAt: number, now = Date.now()): boolean {
  if (orderedAt <= (Number(readStored(lastReloadKey)) || 0) + graceMs) return false
  writeStored(lastReloadKey, String(Math.max(now, orderedAt)))
  return outlivesPage(lastReloadKey)
}
