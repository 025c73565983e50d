import type { Root } from '../root'

export default (root: Root) => !root.isGhostMode && root.myAssistants.length > 0
