import { serverFunction } from '../frame/serverFunction'

/** For the caller's own address, whichever the request names. */
export default serverFunction({
  caller: 'signed-in',
  handle: ({ accounts, caller, origin }) => accounts.forgetFailedSignIns(caller.email, origin),
})
