/*
 * Ends the visit belonging to the session that made the call.
 */
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  handle: ({ accounts, caller }) => accounts.endVisit(caller.session),
})
