import type { Account } from '@/core/people/accountWords'
import { markRelogin, type ReloginReason } from '@/auth/deviceMarks'
import { auth, signOut } from '@/platform/accounts'
import { endBeforeSignOut } from '@/platform/beforeSignOut'
import { clearDatabaseCache, db } from '@/platform/database'
import { clearCallerOverlayData } from '@/platform/native/callerOverlay'
import { clearWidgetData } from '@/platform/native/widgets'
import { forgetOwnLanguage } from '@/platform/language'
import { isServerReachable, reloadIfReachable } from '@/platform/missingCode'
import { forgetHistory } from '@/terms/analyser/analysisHistory'
import { closeLostTexts } from '@/ui/lostTexts'
import { leaveUnasked } from '@/ui/unsavedDraft'
import { forgetAllAdvice } from '@/voice/advice/keptAdvice'
import { forgetTexts } from './forgetTexts'
import { setPageEnding } from './pageEnd'
import { forgetSessionStart } from './sessionStart'

const retryMs = 3000

let isLeaving = false

export interface Leaving {
  /** Whose session has just ended, where nobody is signed in any more. */
  account?: Account
  /** Changes that the server has not taken are deleted, and do not wait for his next sign-in. */
  dropsUnsent?: boolean
  /** Told when nothing is left on the device: whoever found it may never press OK. */
  farewell?: string
  /** Told by the sign-in screen. */
  reason?: Exclude<ReloginReason, 'offline'>
}

/** Signs out and leaves nothing of the clients on the device. The reload empties the page's memory. */
export async function handleLogout({
  account = auth.currentUser ?? undefined,
  dropsUnsent,
  farewell,
  reason,
}: Leaving = {}): Promise<void> {
  if (isLeaving) return
  isLeaving = true
  if (reason) markRelogin(reason)
  endBeforeSignOut()
  const isReachable = isServerReachable()
  // First, while the session still holds: waiting writes go out with it.
  await clearDatabaseCache(db, dropsUnsent).catch((error: unknown) =>
    console.warn('Nie udało się wyczyścić pamięci podręcznej bazy:', error),
  )
  await Promise.allSettled([clearCallerOverlayData(), clearWidgetData()])
  forgetSessionStart()
  forgetOwnLanguage()
  const goesOn = reason !== undefined && reason !== 'pin'
  if (!goesOn) closeLostTexts()
  const isOnline = await isReachable
  if (!isOnline || reason) markRelogin(reason ?? 'offline')
  // A sign-in screen that shows before the reload, here or in another window, uses its notice up.
  if (reason) addEventListener('pagehide', () => markRelogin(reason))
  setPageEnding(isOnline)
  await signOut()
  // Until then his other pages keep what is typed there. What waits here for somebody else's next sign-in stays his.
  if (!goesOn) for (const person of [account, account?.visit]) if (person) await forgetTexts(person)
  forgetAllAdvice()
  forgetHistory()
  leaveUnasked()
  if (farewell) alert(farewell)
  // Without a connection the sign-in screen stays, and says why.
  if (isOnline) location.reload()
  else setInterval(reloadIfReachable, retryMs)
}

/** Ends a session that the person has not ended himself, and tells him why. */
export function throwOut(farewell: string): Promise<void> {
  return handleLogout({ farewell })
}
