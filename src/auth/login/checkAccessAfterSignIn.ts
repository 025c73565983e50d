import { systemConfigPath } from '@/core/database/paths'
import type { SystemConfig } from '@/core/records/systemConfig'
import { isSuperAdminEmail } from '@/core/people/roles'
import { signOut } from '@/platform/accounts'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'

/** The root may have replaced the sign-in screen meanwhile; this tells the next one what happened. */
const turnedAwayKey = 'kelvo_turned_away'

/** During a lockdown all but super administrators are signed out again, with the clients that came meanwhile. A blocked account never gets this far. */
export async function checkAccessAfterSignIn(email: string): Promise<boolean> {
  if (isSuperAdminEmail(email) || !(await isLockedDown())) return true
  writeStored(turnedAwayKey, '1', 'session')
  const { clearDatabaseCache, db } = await import('@/platform/database')
  await clearDatabaseCache(db)
  await signOut()
  return false
}

async function isLockedDown(): Promise<boolean> {
  try {
    const { db, readDocument } = await import('@/platform/database')
    return (await readDocument<SystemConfig>(db, systemConfigPath()))?.lockdown === true
  } catch (error) {
    console.warn('Nie udało się sprawdzić statusu lockdownu:', error)
    return false
  }
}

export function wasTurnedAway(): boolean {
  return readStored(turnedAwayKey, 'session') !== null
}

export function forgetTurningAway(): void {
  removeStored(turnedAwayKey, 'session')
}
