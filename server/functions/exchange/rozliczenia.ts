/*
 * Serves the settlement actions of the exchange behind one address. The body's `akcja` picks the
 * schema that checks the input and then the handler that gets it. Nothing here decides whether the
 * caller may touch the pool or account he names: the handlers do that themselves, so each must
 * make its own check.
 */
import { z } from 'zod'
import { serverFunction } from '../frame/serverFunction'
import {
  dateRange,
  distribution,
  exportBonuses,
  listPoolEntries,
  poolPlace,
  readPoolState,
  shareOutBonuses,
  takeBonusBack,
} from './rozliczenia/pool'
import { account, credit, creditAccount, readAccount, readOwnBonuses } from './rozliczenia/wallet'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.discriminatedUnion('akcja', [
    poolPlace.extend({ akcja: z.literal('stanPuli') }),
    poolPlace.extend({ akcja: z.literal('dziennikPuli'), po: z.string().max(200).nullish() }),
    distribution.extend({ akcja: z.literal('rozdziel') }),
    z.object({ akcja: z.literal('cofnij'), wpisId: z.string().min(1) }),
    dateRange.extend({ akcja: z.literal('eksportPremii') }),
    z.object({ akcja: z.literal('mojePremie') }),
    account.extend({ akcja: z.literal('saldo') }),
    credit.extend({ akcja: z.literal('doladuj') }),
  ]),
  async handle(call) {
    const { body } = call
    // A new action needs both a schema in the union and a case here, as there is no default: an
    // action without a case would answer with nothing.
    switch (body.akcja) {
      case 'stanPuli':
        return readPoolState(call, body)
      case 'dziennikPuli':
        return listPoolEntries(call, body, body.po)
      case 'rozdziel':
        return shareOutBonuses(call, body)
      case 'cofnij':
        return takeBonusBack(call, body.wpisId)
      case 'eksportPremii':
        return exportBonuses(call, body)
      case 'mojePremie':
        return readOwnBonuses(call)
      case 'saldo':
        return readAccount(call, body)
      case 'doladuj':
        return creditAccount(call, body)
    }
  },
})
