import { isPhoneWidth } from '@/platform/device'
import type { Root } from '../root'

/** The guide opens by itself once while the page lives, for somebody who has no client of his own yet. */
export function isGuideDue(root: Root): boolean {
  const { user } = root
  if (root.wasGuideOpened || user.hologramGuideOptOut || root.isGhostMode || user.isGhost || root.isOwner) return false
  return root.leadsLoaded && !root.latestOwnLead && !isPhoneWidth()
}
