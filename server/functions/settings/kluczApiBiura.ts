/*
 * Issues an office's API key, and provides the hash by which an incoming request finds its office.
 * The caller's right is checked first, then that the office exists. The old keys go and the new
 * hash comes in one batch, and only after that is the change audited and the key returned.
 */
import { createHash, randomBytes } from 'node:crypto'
import { z } from 'zod'
import { where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { organizationPath } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import { nowIso } from '@/core/time/today'
import { addAuditEntry } from '../../addAuditEntry'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/**
 * Without a salt, the same key gives the same hash, which lets it be found by an equality query. A
 * change here would leave the keys already issued without a match.
 */
export const hashOfKey = (key: string) => createHash('sha256').update(key).digest('hex')

/** Shown this once; only its hash is kept. The old key ends. */
export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ orgId: z.string().min(1).max(200) }),
  async handle({ body: { orgId }, caller, documents }) {
    if (!isRealOfficeId(orgId) || !(caller.isSuperAdmin || caller.manages(orgId))) {
      throw new Refusal(403, say('server.noRight'))
    }
    if (!(await documents.find(organizationPath(orgId)))) throw new Refusal(400, say('server.unknownRecord'))
    // 24 bytes make 32 base64url characters, 38 with the prefix: within the 10 to 200 without
    // spaces that the lead endpoint accepts.
    const klucz = `kelvo_${randomBytes(24).toString('base64url')}`
    const old = await documents.list(['api_keys'], [where('orgId', '==', orgId)])
    await documents.batch((batch) => {
      for (const { id } of old) batch.delete(['api_keys', id])
      batch.create(['api_keys', newId()], {
        orgId,
        hash: hashOfKey(klucz),
        createdAt: nowIso(),
        createdBy: caller.email,
      })
      batch.update(organizationPath(orgId), { apiKeyKoniec: klucz.slice(-4) })
    })
    await addAuditEntry(documents, caller, {
      type: 'critical',
      action: 'KLUCZ_API',
      details: 'Wydano nowy klucz API biura. Poprzedni przestał działać.',
      orgId,
    })
    return { klucz }
  },
})
