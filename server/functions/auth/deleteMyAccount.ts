/*
 * Erases the caller's own account once the body repeats the confirmation wording. Both refusals
 * come before any write. Then clients, money, the office and the person's records are dealt with
 * one awaited step at a time, so a step that throws leaves the later ones undone. The profile is
 * deleted in one batch with the note of its erasure and the message to the owner, and the login
 * goes after that batch.
 */
import { z } from 'zod'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { deleteAccountConfirmation } from '@/core/people/accountWords'
import { userPath } from '@/core/database/paths'
import { isRecentSignIn } from '../../accounts/sessions'
import { addAuditEntry } from '../../addAuditEntry'
import { noteErased } from '../../lifecycle/erasedOnRequest'
import { eraseAccount } from '../../lifecycle/eraseRecords'
import { giveBackAll } from '../../money/pools'
import { ownMoneyOf } from '../../money/wallets'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { eraseBusiness } from './deleteMyAccount/eraseBusiness'
import { returnClients } from './deleteMyAccount/returnClients'
import { tellOwner } from './deleteMyAccount/tellOwner'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ confirm: z.literal(deleteAccountConfirmation) }),
  async handle(call) {
    const { accounts, caller, documents, settings } = call
    // Nobody could make the owner's account again.
    if (caller.email === settings.SUPER_ADMIN_EMAILS[0] || caller.profile?.isStatic) {
      throw new Refusal(403, say('server.accounts.protectedAccount'))
    }
    if (!isRecentSignIn(caller.session)) {
      throw new Refusal(403, say('server.accounts.recentSignInNeeded'), { code: 'relogin' })
    }

    // Profile and login go last: after a failure on the way he can still sign in and ask again.
    await returnClients(call, caller)
    await giveBackAll(documents, caller)
    // This counts the office's profiles and expects exactly one, so it must run while the caller's
    // own still exists.
    await eraseBusiness(call, caller)
    await eraseAccount(call, { uid: caller.uid, email: caller.email, name: caller.profile?.name, orgId: null })
    const money = await ownMoneyOf(documents, caller.uid)
    // The balance is divided by 100, so 12345 reaches formatMoney as 123.45. At zero the sentence
    // about the wallet is left out.
    const details = `Użytkownik usunął swoje konto.${money > 0 ? ` W portfelu zostało ${formatMoney(money / 100)}.` : ''}`
    await addAuditEntry(documents, caller, { type: 'critical', action: 'KONTO_USUNIETE', details })
    // Nothing is written yet: the result is a writer for the batch below, or null when the owner
    // need not know.
    const tell = await tellOwner(documents, caller)
    await documents.batch((batch) => {
      batch.delete(userPath(caller.uid))
      noteErased(batch, userPath(caller.uid))
      tell?.(batch)
    })
    await accounts.deleteAccount(caller.uid)
  },
})
