/*
 * Takes every manager action on one route and hands it to the function that carries it out. The
 * body is checked against a union joined from the schemas which the action modules export, and
 * `akcja` picks both the schema and the case. A new action therefore needs its schema in the union
 * and, unless it belongs to `manageCandidate`, a case of its own.
 */
import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import { accountSwitch, switchAccount } from './menadzer/account'
import { accountOfCandidate, openAgentAccount } from './menadzer/agentAccount'
import { candidateActions, manageCandidate } from './menadzer/candidate'
import { countLeftBehind, leftBehind } from './menadzer/leftBehind'
import { logoActions, manageLogo } from './menadzer/logo'
import { mailActions, mailToCandidate } from './menadzer/mails'
import { manageTemplates, templateActions } from './menadzer/templates'

/** What a manager does with the people of his office and with those who want to join it. `blad` names a refusal. */
export default serverFunction({
  route: '/api/rekrutacja/menadzer',
  caller: 'signed-in',
  maxMegabytes: 8,
  body: z.discriminatedUnion('akcja', [
    accountSwitch,
    leftBehind,
    accountOfCandidate,
    ...templateActions,
    ...logoActions,
    ...candidateActions,
    ...mailActions,
  ]),
  // Accounts, and letters to candidates.
  refusesVisits: (body) =>
    ['wlacz', 'wylacz', 'konto', 'potwierdzenie', 'szablon', 'odmowa', 'lawka_zapros'].includes(body.akcja) ||
    (body.akcja === 'dodaj' && body.wyslijEmail),
  async handle(call) {
    const { body } = call
    switch (body.akcja) {
      case 'wlacz':
      case 'wylacz':
        // `switchAccount` reads the body from the call itself, so the narrowed one is put back
        // into it; the other functions get it as a second argument.
        return switchAccount({ ...call, body })
      case 'konto':
        return openAgentAccount(call, body)
      case 'zostawia':
        return countLeftBehind(call, body)
      case 'szablony':
      case 'szablony_zapisz':
        return manageTemplates(call, body)
      case 'logo':
      case 'logoWMenu':
        return manageLogo(call, body)
      case 'potwierdzenie':
      case 'szablon':
      case 'odmowa':
      case 'lawka_zapros':
        return mailToCandidate(call, body)
      // Whatever has no case above lands here, which by now can only be one of `candidateActions`.
      default:
        return manageCandidate(call, body)
    }
  },
})
