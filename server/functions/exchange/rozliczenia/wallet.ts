/*
 * Shows a person his own wallet with its latest bonus entries, and lets a super admin look up and
 * top up wallets, SMS balances and bonus pools. The `cel` decides the way: 'biuro' and 'struktura'
 * lead to a pool, 'portfel' and 'sms' to a purse of one person's wallet. A top-up first finds its
 * target, then books the money in a transaction, and last writes the audit entry. Units differ: a
 * person sees amounts divided by 100, the admin reads and sends whole grosze.
 */
import { z } from 'zod'
import { limitTo, orderBy, removeField, where } from '@/core/database/documents'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { organizationPath, structuresCollection, userPath } from '@/core/database/paths'
import type { SaldoGieldy, WpisPuli } from '@/core/records/exchange'
import type { Organization, Struktura } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { addAuditEntry } from '../../../addAuditEntry'
import { creditPool, poolId, readPool } from '../../../money/pools'
import { book, type LedgerEntry, ledgerCollection, type Purse, readWallet } from '../../../money/wallets'
import { wasCarriedOut } from '../../../money/wasCarriedOut'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { orderId } from './pool'
import { poolEntry } from './poolEntry'

const mostShown = 50

/** What the caller has, and how his bonus money came and went. */
export async function readOwnBonuses({
  caller: { uid },
  documents,
}: Call<'signed-in'>): Promise<{ saldo: SaldoGieldy; wpisy: WpisPuli[] }> {
  const { wlasne, premia } = await readWallet(documents, uid)
  // Only entries of the bonus purse, the newest first and at most 50 of them. The balance comes
  // from the wallet and not from this list, so the cut does not change it.
  const bonuses = [where('owner', '==', uid), where('purse', '==', 'premia'), orderBy('at', 'desc'), limitTo(mostShown)]
  const entries = await documents.list<LedgerEntry>([ledgerCollection], bonuses)
  return {
    saldo: { saldo: (wlasne + premia) / 100, wlasne: wlasne / 100, premia: premia / 100 },
    wpisy: entries.map(poolEntry),
  }
}

/**
 * In grosze, grouped so that the last two digits stand apart: one million złoty.
 */
const largestCredit = 1_000_000_00

export const account = z.object({
  cel: z.enum(['portfel', 'sms', 'biuro', 'struktura']),
  id: z.string().min(1).max(200),
})

export const credit = account.extend({
  zlecenie: orderId,
  /** Whole grosze. */
  kwota: z.number().int().positive().max(largestCredit),
})

/** Grosze, before he adds some. */
export async function readAccount({ caller, documents }: Call<'signed-in'>, { cel, id }: z.output<typeof account>) {
  if (!caller.isSuperAdmin) throw new Refusal(403, say('server.noRight'))
  // Pools and wallets are kept apart, so the id means an office or a structure here and a person's
  // uid in the line below.
  if (cel === 'biuro' || cel === 'struktura') return { saldo: (await readPool(documents, poolId(cel, id))).balance }
  return { saldo: (await readWallet(documents, id))[purseOf(cel)] }
}

/**
 * 'portfel' means the person's own money, never the bonus purse: premia cannot be topped up this
 * way.
 */
const purseOf = (cel: 'portfel' | 'sms'): Purse => (cel === 'sms' ? 'sms' : 'wlasne')

/** The owner of the installation adds money to a wallet, an SMS balance or a bonus pool. */
export async function creditAccount(
  { caller, documents }: Call<'signed-in'>,
  { cel, id, kwota, zlecenie }: z.output<typeof credit>,
): Promise<void> {
  if (!caller.isSuperAdmin) throw new Refusal(403, say('server.noRight'))
  // Looked up before any money moves, for two reasons: an id that names no record is refused
  // instead of being credited, and the audit entry needs the name.
  const target = await targetOf(documents, cel, id)
  if (!target) throw new Refusal(400, say('server.unknownRecord'))
  const details = `Doładowanie przez ${caller.email}`
  const isNew = await documents.transaction(async (tx) => {
    // False tells the code below that this order was booked earlier. Checking and booking share
    // one transaction, so the same order sent twice is not credited twice.
    if (await wasCarriedOut(tx, caller.uid, zlecenie)) return false
    if (cel === 'biuro' || cel === 'struktura') await creditPool(tx, poolId(cel, id), kwota, caller.email)
    else {
      await book(tx, id, { purse: purseOf(cel), amount: kwota, kind: 'doladowanie', details, by: caller.email })
      // New SMS money also clears the mark of an unpaid balance. It is done in the same
      // transaction, so the mark cannot outlive the booking or vanish without it.
      if (cel === 'sms') tx.update(userPath(id), { smsUnpaidSince: removeField() })
    }
    return true
  })
  // A repeated order still answers with success but must not leave a second audit entry for money
  // that came once.
  if (!isNew) return
  // Written after the transaction has finished, so a top-up that failed is not reported. The text
  // shows złoty: 5000 grosze are formatted as 50.
  await addAuditEntry(documents, caller, {
    type: 'warning',
    action: 'DOLADOWANIE',
    details: `Doładowano ${target.name} kwotą ${formatMoney(kwota / 100)}.`,
    orgId: target.orgId,
  })
}

/**
 * The name is a piece of the Polish audit sentence, already in the case that "Doładowano" needs.
 * The orgId is the office itself, the person's own office, or absent for a structure. Null means
 * there is no such record.
 */
async function targetOf(
  documents: Call['documents'],
  cel: z.output<typeof credit>['cel'],
  id: string,
): Promise<{ name: string; orgId?: string } | null> {
  if (cel === 'biuro') {
    const office = await documents.find<Organization>(organizationPath(id))
    return office && { name: `pulę biura ${office.companyName || office.name}`, orgId: id }
  }
  if (cel === 'struktura') {
    const structure = await documents.find<Struktura>([structuresCollection, id])
    return structure && { name: `pulę struktury ${structure.nazwa}` }
  }
  const profile = await documents.find<UserProfile>(userPath(id))
  return profile && { name: `${cel === 'sms' ? 'saldo SMS' : 'portfel'} konta ${profile.email}`, orgId: profile.orgId }
}
