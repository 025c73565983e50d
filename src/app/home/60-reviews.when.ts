import { mayWriteTo } from '@/core/leads/consents'
import type { Root } from '../root'

export default (root: Root) => !root.isGhostMode && root.ownLeads.some((lead) => mayWriteTo(lead, 'review'))
