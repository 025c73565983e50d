/*
 * Shows a waiting dialog over the card and holds up navigation for as long as the dialog is
 * mounted. `NoteProcessingOverlay` only keeps the time, and `PleaseWait` mounts and unmounts with
 * its state. The block therefore begins and ends with what the person sees, whether the time runs
 * out or the parent removes the overlay.
 */
import { useEffect, useId, useState } from 'react'
import { agencyLogoUrl } from '@/core/settings'
import { LogoMark } from '@/ui/LogoMark'
import { Modal } from '@/ui/Modal'
import { useText } from '@/ui/useText'

export const noteOverlayMaxMs = 90_000
/** An AI that is missing says so at once, and the screen should not flash for that. */
const graceMs = 300

/** Keeps the person on the card while the AI reads his note, but never for longer than `noteOverlayMaxMs`. */
export function NoteProcessingOverlay() {
  const [isShown, setIsShown] = useState(false)

  useEffect(() => {
    // Both timers count from mounting, so the dialog is visible for at most 90,000 - 300 = 89,700
    // ms. The last argument of `setTimeout` is passed on to `setIsShown`.
    const timers = [setTimeout(setIsShown, graceMs, true), setTimeout(setIsShown, noteOverlayMaxMs, false)]
    // An overlay removed within the first 300 ms never shows its dialog, because its timer is
    // cleared here.
    return () => timers.forEach(clearTimeout)
  }, [])

  return isShown && <PleaseWait />
}

function holdNavigation(): () => void {
  // Kept in a constant because `removeEventListener` needs the very same function that was added.
  const askFirst = (event: Event) => event.preventDefault()
  globalThis.__kelvoBlokadaNawigacji = true
  addEventListener('beforeunload', askFirst)
  return () => {
    globalThis.__kelvoBlokadaNawigacji = false
    removeEventListener('beforeunload', askFirst)
  }
}

function PleaseWait() {
  const { t } = useText('app')
  const titleId = useId()
  // The function that `holdNavigation` returns serves as the effect's cleanup, so unmounting lifts
  // both the flag and the listener. The empty list keeps re-renders from repeating it.
  useEffect(holdNavigation, [])

  return (
    <Modal
      role="alertdialog"
      aria-busy
      aria-live="polite"
      aria-labelledby={titleId}
      veilClassName="z-confirm items-center justify-center p-4"
      className="window max-w-90 items-center gap-1.5 rounded-xl p-7 text-center"
    >
      <div className="relative mb-2.5 flex size-18 items-center justify-center">
        <span className="absolute inset-0 animate-spin rounded-full border-2 border-t-accent" />
        {agencyLogoUrl ? (
          <img src={agencyLogoUrl} alt="KELVO" className="size-10 object-contain" />
        ) : (
          <LogoMark size={40} />
        )}
      </div>
      <h2 id={titleId} className="text-md font-semibold">
        {t('nakladkaPrzetwarzanieTytul')}
      </h2>
      <p className="text-sm text-muted">{t('nakladkaPrzetwarzanieOpis')}</p>
    </Modal>
  )
}
