import { serverFunction } from '../frame/serverFunction'

/** Counts nothing, on purpose: the sign-in counts its own failures, and a stranger's report must lock nobody out. */
export default serverFunction({
  caller: 'anyone',
  handle() {},
})
