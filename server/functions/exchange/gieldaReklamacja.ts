/*
 * Files a buyer's complaint about a listing in a transaction, then raises an alarm about it. The
 * alarm comes second, so a complaint that fileComplaint refuses by throwing alerts nobody. A
 * failed alarm is only logged, and the buyer's request still succeeds.
 */
import { z } from 'zod'
import { complaintReasonText, marketLeadId } from '@/core/leads/marketLeads'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { fileComplaint } from '../../exchange/fileComplaint'
import { serverFunction } from '../frame/serverFunction'
import { raiseAlarm } from '../messaging/czatOrganizacji/alarm'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({
    /** The exchange's own id, without a prefix. */
    leadId: z.string().min(1).max(100),
    powod: z.string().min(1).max(200),
    notatka: z.string().max(5000).default(''),
  }),
  async handle(call) {
    const { body, caller, documents } = call
    const complaint = { listingId: body.leadId, buyer: caller, reason: body.powod, note: body.notatka }
    await documents.transaction((tx) => fileComplaint(tx, complaint))
    // The alarm gets the prefixed lead id and the reason as readable text, while fileComplaint
    // above received the listing id and the reason as sent.
    const dane = { leadId: marketLeadId(body.leadId), powod: complaintReasonText(translate, body.powod) }
    // The complaint waits in the owner's console, whether or not the news of it arrives.
    await raiseAlarm(call, { rodzaj: 'reklamacja', dane }).catch((error: unknown) =>
      call.log.warn({ leadId: dane.leadId, fault: errorMessage(error) }, 'nobody was told of a complaint'),
    )
  },
})
