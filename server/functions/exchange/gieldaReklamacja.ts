import { z } from 'zod'
import { complaintPeriodMs } from '@/core/leads/marketLeads'
import type { ComplaintRecord } from '@/core/records/exchange'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { complaintPath } from '../../exchange/marketRecords'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({
    /** The exchange's own id, without a prefix. */
    leadId: z.string().min(1).max(100),
    powod: z.string().min(1).max(200),
    notatka: z.string().max(5000).default(''),
  }),
  async handle({ body, caller, documents, asCaller }) {
    const path = complaintPath(body.leadId)
    const purchase = await documents.find<ComplaintRecord>(path)
    if (purchase?.buyerUid !== caller.uid) throw new Refusal(403, translate('server.exchange.notBuyer'))
    if (purchase.status !== 'KUPIONY') throw new Refusal(409, translate('server.exchange.oneComplaint'))
    if (Date.now() - Date.parse(purchase.purchasedAt) > complaintPeriodMs) {
      throw new Refusal(409, translate('server.exchange.complaintTooLate'))
    }
    // By the same rule as the screen's own complaint.
    await asCaller.update(path, {
      status: 'REKLAMACJA',
      complaintReason: body.powod,
      complaintNote: body.notatka,
      complaintAt: nowIso(),
      buyerEmail: caller.email,
    })
  },
})
