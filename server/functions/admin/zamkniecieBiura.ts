/*
 * Grants or declines an office's request to be closed. One transaction checks that the request
 * still stands, sets the office's status and then either blocks its accounts or tells the asker of
 * the refusal. The audit entry follows once that transaction has gone through.
 */
import { z } from 'zod'
import { where } from '@/core/database/documents'
import { dataPath, organizationPath, userPath, usersCollection } from '@/core/database/paths'
import { officeName } from '@/core/people/officeName'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { addAuditEntry } from '../../addAuditEntry'
import { say, sayTo } from '../../say'
import { tellPerson } from '../../tellPerson'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/** Answers an office's request to be closed. Closing blocks its accounts and deletes nothing. */
export default serverFunction({
  caller: 'super-admin',
  refusesVisits: true,
  body: z.object({ orgId: z.string().min(1).max(200), zamknij: z.boolean() }),
  async handle({ body: { orgId, zamknij }, caller, documents }) {
    // Serves both answers: a refusal looks up the asker here, a closing the accounts to block.
    const members = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', orgId)])
    await documents.transaction(async (tx) => {
      const office = await tx.find<Organization>(organizationPath(orgId))
      // Checked inside the transaction, so a second answer to the same request gets a 409 instead
      // of overturning the first.
      if (office?.status !== 'deletion_requested') throw new Refusal(409, say('server.changedMeanwhile'))
      tx.update(organizationPath(orgId), { status: zamknij ? 'closed' : 'active' })
      if (!zamknij) {
        const asker = members.find(({ email }) => email === office.deletedBy)
        const text = sayTo(asker)('server.closingDeclined', { office: officeName(office) })
        // Without a `deletedBy` the office becomes active again and nobody is told.
        return office.deletedBy && tellPerson(tx, office.deletedBy, text)
      }
      for (const { id, email, isStatic } of members) {
        // The caller may belong to the office himself; his account, static ones and those of super
        // admins stay as they are.
        if (id === caller.uid || isStatic || isSuperAdminEmail(email)) continue
        // The job `accountState` shuts the login within this write.
        tx.update(userPath(id), { isBlocked: true, status: 'suspended' })
      }
    })
    // A 409 above throws, so a refused call leaves no entry.
    await addAuditEntry(documents, caller, {
      type: 'critical',
      action: zamknij ? 'BIURO_ZAMKNIETE' : 'ZAMKNIECIE_ODRZUCONE',
      details: zamknij
        ? 'Zamknięto biuro: konta są zablokowane, dane zostały.'
        : 'Odrzucono prośbę o zamknięcie biura.',
      orgId,
    })
  },
})
