import { holdPage } from './unsavedDraft'

/**
 * Writes after a pause in the typing, or as soon as the page is hidden: a phone may end it then. The browser asks until it is
 * written. `now` does not wait, and `cancel` is for a text that has been typed on or taken back: nothing writes it any more.
 */
export function writeSoon(write: () => Promise<unknown>, pauseMs: number) {
  let isWaiting = true
  const release = holdPage()
  const timer = setTimeout(now, pauseMs)
  document.addEventListener('visibilitychange', writeIfHidden)

  function cancel() {
    isWaiting = false
    release()
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', writeIfHidden)
  }
  async function now() {
    if (!isWaiting) return
    const releaseWritten = holdPage()
    cancel()
    await write().finally(releaseWritten)
  }
  function writeIfHidden() {
    if (document.hidden) void now()
  }
  return { now, cancel }
}
