import { homeView, type ViewId } from '@/core/views'
import { isPhoneWidth } from '@/platform/device'
import { writeStored } from '@/platform/deviceStore'

let isBackFromCalendarConsent = false

/** Hands the result of connecting a calendar to its screen, and takes out of the address what a reload must not repeat. */
export function readStartAddress(): void {
  const query = new URLSearchParams(location.search)
  const result = query.get('kalendarzGoogle')
  isBackFromCalendarConsent ||= result !== null
  if (result !== null) writeStored('kelvo_kalendarz_google_wynik', result, 'session')
  if (result !== null || query.has('exitGhost')) history.replaceState(null, '', location.pathname)
}

export function startView(): ViewId {
  if (isBackFromCalendarConsent) return 'calendar'
  return isPhoneWidth() ? 'list' : homeView
}
