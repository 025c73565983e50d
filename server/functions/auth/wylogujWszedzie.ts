import { serverFunction } from '../frame/serverFunction'

/** Signs the caller out on every device, this one included. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  handle: ({ accounts, caller }) => accounts.endAllSessions(caller.uid),
})
