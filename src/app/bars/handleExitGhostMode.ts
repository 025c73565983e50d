import { closeSupportSession, reloadAccount } from '@/platform/accounts'

/** Loads the app anew, so that nothing of the visited account stays in the page. */
export async function handleExitGhostMode(): Promise<void> {
  await closeSupportSession()
  // Otherwise the next start would begin with the visit that this device remembers.
  await reloadAccount().catch(() => {})
  location.replace('/?exitGhost=1')
}
