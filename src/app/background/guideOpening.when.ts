import { isGuideDue } from '../guide/isGuideDue'
import type { Root } from '../root'

/** The morning briefing waits for the guide; the guide waits for whatever else is on the screen. */
export default (root: Root) =>
  isGuideDue(root) &&
  root.lock.status !== 'locked' &&
  !root.twoFactorRequired &&
  !root.isDailyCoachOpen &&
  !root.isGuideMenuOpen
