import type { Root } from '../root'

export default (root: Root) => root.user.testerProgram && !root.isGhostMode
