import { useEffect, useEffectEvent, useState } from 'react'
import { homeView } from '@/core/views'
import { startedCall } from '@/leads/contact/startedCall'
import { keptForms, opensAgain } from '@/platform/keptForms'
import { keptWindow } from '@/leads/keptNotes'
import { startView } from '../navigation/startView'
import { aktywneMikrofony } from '@/platform/microphones'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import { hasUnsavedTexts } from '../navigation/unsavedTexts'
import type { Root } from '../root'

const askAgainMs = 1000

/** What an earlier page has left opens again in a moment. */
const hasBegunEarlier = (uid: string) => Boolean(keptWindow(uid) || startedCall(uid) || keptForms(uid).some(opensAgain))

/** Nobody has begun anything: what comes by itself slides over no window, card, text or dictation. */
export function isScreenFree(root: Root): boolean {
  const isAway = ['idle', 'locked'].includes(root.lock.status)
  if (
    isAway ||
    ![homeView, startView()].includes(root.view) ||
    root.expandedLeadId ||
    root.isGuideOpen ||
    root.isGuideMenuOpen
  )
    return false
  if (hasUnsavedTexts(root) || hasUnsavedDraft() || hasBegunEarlier(root.user.uid)) return false
  if (globalThis.__kelvoDyktafonAktywny || aktywneMikrofony.size > 0) return false
  return !document.querySelector('[role=dialog], [role=alertdialog], input:focus, textarea:focus')
}

/** From the first free moment on it stays true. */
export function useFreeMoment(root: Root): boolean {
  const [hasCome, setHasCome] = useState(() => isScreenFree(root))
  const look = useEffectEvent(() => setHasCome(isScreenFree(root)))
  useEffect(() => {
    if (hasCome) return
    const timer = setInterval(() => look(), askAgainMs)
    return () => clearInterval(timer)
  }, [hasCome])
  return hasCome
}
