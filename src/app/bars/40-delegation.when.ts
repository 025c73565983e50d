import type { Root } from '../root'

export default (root: Root) => !root.isGhostMode && root.myAssistantDelegations.length > 0
