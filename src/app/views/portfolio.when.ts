import { mayOpenPortfolio } from '@/core/people/delegationRules'
import type { Root } from '../root'

export default (root: Root) => mayOpenPortfolio(root.actingAs)
