import { markOfPause, markSignedOutOffline } from '@/auth/deviceMarks'
import { forgetKeptNotes } from '@/leads/keptNotes'
import { signOut } from '@/platform/accounts'
import { endBeforeSignOut } from '@/platform/beforeSignOut'
import { clearDatabaseCache, db } from '@/platform/database'
import { clearCallerOverlayData } from '@/platform/native/callerOverlay'
import { clearWidgetData } from '@/platform/native/widgets'
import { isServerReachable, reloadIfReachable } from '@/platform/missingCode'
import { leaveUnasked } from '@/ui/unsavedDraft'
import { forgetAllAdvice } from '@/voice/advice/keptAdvice'
import { setPageEnding } from './pageEnd'
import { forgetSessionStart } from './sessionStart'

const retryMs = 3000

let isLeaving = false

/** Signs out and leaves nothing of the clients on the device. The reload empties the page's memory. */
export async function handleLogout(): Promise<void> {
  if (isLeaving) return
  isLeaving = true
  endBeforeSignOut()
  const isReachable = isServerReachable()
  // First, while the session still holds: waiting writes go out with it.
  await clearDatabaseCache(db).catch((error: unknown) =>
    console.warn('Nie udało się wyczyścić pamięci podręcznej bazy:', error),
  )
  await Promise.allSettled([clearCallerOverlayData(), clearWidgetData()])
  forgetSessionStart()
  // Without a connection the sign-in screen shows before the reload, and would use its notice up.
  const markAgain = markOfPause()
  if (markAgain) addEventListener('pagehide', markAgain)
  else await forgetKeptNotes()
  const isOnline = await isReachable
  if (!isOnline) markSignedOutOffline()
  setPageEnding(isOnline)
  await signOut()
  forgetAllAdvice()
  leaveUnasked()
  // Without a connection the sign-in screen stays, and says why.
  if (isOnline) location.reload()
  else setInterval(reloadIfReachable, retryMs)
}

/** Ends a session that the person has not ended himself, and tells him why. */
export async function throwOut(reason: string): Promise<void> {
  if (isLeaving) return
  alert(reason)
  await handleLogout()
}
