import { job } from './frame/job'

/** A visit's rights end by themselves, at once. This only logs the exit of a visitor who never said goodbye. */
export default job({
  every: { minutes: 1 },
  run: ({ accounts }) => accounts.endLapsedVisits(),
})
