import type { Root } from '../root'

export default (root: Root) => root.leadsLoaded && !root.isSuperAdmin && !root.adminMode
