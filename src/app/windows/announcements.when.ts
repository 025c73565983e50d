import type { Root } from '../root'

/** The guide's panel would lie over them. The bell counts them meanwhile. */
export default (root: Root) => !root.isGuideOpen
