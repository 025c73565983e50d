import type { Root } from '../root'

export default (root: Root) => root.twoFactorRequired && root.view !== 'settings' && root.lock.status !== 'locked'
