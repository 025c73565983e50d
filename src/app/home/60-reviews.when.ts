import { hasContactConsent } from '@/core/leads/reviews'
import type { Root } from '../root'

export default (root: Root) => !root.isGhostMode && root.ownLeads.some(hasContactConsent)
