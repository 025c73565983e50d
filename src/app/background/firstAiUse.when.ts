import { isRecentAccount } from '../guide/onboardingTasks'
import { isUsingAi } from '../guide/usedAi'
import type { Root } from '../root'

/** Only in the first week: later the mark would earn a seasoned agent a beginner's congratulations. */
export default (root: Root) => isUsingAi(root) && !root.isGhostMode && isRecentAccount(root.user, new Date())
