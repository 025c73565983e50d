import { auth, closeSupportSession, reloadAccount } from '@/platform/accounts'
import { forgetTexts } from '../session/forgetTexts'

/** Loads the app anew, so that nothing of the visited account stays in the page or on the device. */
export async function handleExitGhostMode(): Promise<void> {
  const visited = auth.currentUser?.visit
  await closeSupportSession()
  if (visited) await forgetTexts(visited).catch(console.warn)
  // Otherwise the next start would begin with the visit that this device remembers.
  await reloadAccount().catch(() => {})
  location.replace('/?exitGhost=1')
}
