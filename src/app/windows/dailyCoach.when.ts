import type { Root } from '../root'

/** Before the leads are there, the coach would find nobody to speak of. */
export default (root: Root) => root.isDailyCoachOpen && root.leadsLoaded
