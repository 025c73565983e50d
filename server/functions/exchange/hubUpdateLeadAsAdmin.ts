// Edits, archives or restores a lead that was bought or has no owner. The rules of leads decide, as for any write.
import { z } from 'zod'
import { arrayUnion } from '@/core/database/documents'
import { leadPath } from '@/core/paths'
import { serverFunction } from '../frame/serverFunction'

const text = z.string()

const historyEntry = z.object({
  id: text,
  date: z.iso.datetime(),
  type: text,
  content: text,
  user: text,
  deleted: z.boolean().optional(),
})

/**
 * The strict object refuses an unlisted field instead of dropping it, so a change of `price` gets
 * 400 and not a silent success. Since it is partial, a call sends just the fields it changes.
 */
const dataUpdates = z
  .strictObject({
    name: text,
    email: text,
    phone: text,
    address: text,
    companyName: text,
    nip: text,
    policyType: text,
    amount: text.or(z.number()),
    clientIdentity: text,
    birthdate: text,
    needs: text,
    message: text,
    clientType: z.enum(['Osoba', 'Instytucja']),
    source: text,
    status: text,
    agentEmail: text,
    agentUid: text,
    orgId: text,
    createdAt: z.iso.datetime(),
    updatedAt: z.iso.datetime(),
    archivedAt: z.iso.datetime(),
    deleted: z.boolean(),
    /** The entries to append. */
    history: z.array(historyEntry),
  })
  .partial()

export default serverFunction({
  caller: 'signed-in',
  tokenHeader: 'X-Agent-Token',
  body: z.object({ leadId: text.min(1), dataUpdates }),
  async handle({ body, asCaller }) {
    // The history is taken out because it must not be written like the other fields: a plain write
    // would replace the stored entries with the sent ones.
    const { history, ...fields } = body.dataUpdates
    // The write goes through asCaller, so the rules judge it by the caller's own rights; the
    // schema above checks form alone and lets agentUid or orgId through.
    await asCaller.update(leadPath(body.leadId), { ...fields, history: history && arrayUnion(...history) })
  },
})
