import { isGuideDue } from '../guide/isGuideDue'
import type { Root } from '../root'

/** It waits for the leads, lest it says that nothing is overdue, and gives way to whatever else opens by itself. */
export default (root: Root) =>
  !root.briefingDismissed &&
  !root.adminMode &&
  root.leadsLoaded &&
  root.lock.status !== 'locked' &&
  !root.twoFactorRequired &&
  !isGuideDue(root) &&
  !root.isGuideOpen &&
  !root.isGuideMenuOpen &&
  !root.isDailyCoachOpen
