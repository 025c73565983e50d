import type { Root } from '../root'

/** The console draws no windows. */
export default (root: Root) => root.view !== 'super_admin_dashboard'
