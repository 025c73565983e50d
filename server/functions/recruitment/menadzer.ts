import { serverFunction } from '../frame/serverFunction'
import { accountSwitch, switchAccount } from './menadzer/account'

/** What a manager does with the people of his office. A refusal names its reason in `blad`. */
export default serverFunction({
  route: '/api/rekrutacja/menadzer',
  caller: 'signed-in',
  refusesVisits: true,
  body: accountSwitch,
  handle: switchAccount,
})
