import { z } from 'zod'
import { formatMoney } from '@/core/formatAmounts'
import { userPath } from '@/core/paths'
import type { UserProfile } from '@/core/records/user'
import { translate } from '@/core/text'
import { addAuditEntry } from '../../addAuditEntry'
import { book, readWallet } from '../../money/wallets'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

const largestCredit = 1_000_000_00

const credit = z.object({
  akcja: z.literal('doladuj'),
  cel: z.enum(['portfel', 'sms']),
  id: z.string().min(1).max(200),
  /** Whole grosze. */
  kwota: z.number().int().positive().max(largestCredit),
})

export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: credit,
  async handle({ body: { cel, id, kwota }, caller, documents }) {
    const profile = await documents.find<UserProfile>(userPath(id))
    if (!profile) throw new Refusal(400, translate('server.unknownRecord'))
    const purse = cel === 'sms' ? 'sms' : 'wlasne'
    const saldo = await documents.transaction(async (tx) => {
      const details = `Doładowanie przez ${caller.email}`
      await book(tx, id, { purse, amount: kwota, kind: 'doladowanie', details, by: caller.email })
      return readWallet(tx, id)
    })
    await addAuditEntry(documents, caller, {
      type: 'warning',
      action: 'DOLADOWANIE',
      details: `Doładowano ${cel === 'sms' ? 'saldo SMS' : 'portfel'} konta ${profile.email} kwotą ${formatMoney(kwota / 100)}.`,
      orgId: profile.orgId,
    })
    return { saldo }
  },
})
