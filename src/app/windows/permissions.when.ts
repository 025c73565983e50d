import { isNativeApp } from '@/platform/device'
import type { Root } from '../root'

export default (root: Root) => isNativeApp() && !root.isGhostMode
