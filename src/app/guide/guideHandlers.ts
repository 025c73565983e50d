import { userPath } from '@/core/database/paths'
import { db, updateDocument } from '@/platform/database'
import type { Root } from '../root'

export function openGuide(root: Root, index: number, mode: Root['guideMode'], autoTriggered = false): void {
  root.setIsGuideMenuOpen(false)
  root.setGuideAutoTriggered(autoTriggered)
  root.setGuideStartIndex(index)
  root.setGuideMode(mode)
  root.setWasGuideOpened(true)
  root.setIsGuideOpen(true)
}

/** A single topic returns to the menu that it was chosen from. One that opened by itself does so no more. */
export function closeGuide(root: Root): void {
  root.setIsGuideOpen(false)
  root.setGuideAutoTriggered(false)
  if (root.guideMode === 'single') root.setIsGuideMenuOpen(true)
  // Should this fail, the guide offers itself once more at the next start.
  if (root.guideAutoTriggered) {
    updateDocument(db, userPath(root.user.uid), { hologramGuideOptOut: true }).catch(() => null)
  }
}
