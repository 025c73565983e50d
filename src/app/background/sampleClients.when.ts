import type { Root } from '../root'

export default (root: Root) => !root.user.demoSeeded && !root.isSuperAdmin && !root.isGhostMode
