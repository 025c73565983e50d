// Tells a client that his agent has moved on with what he asked for in the portal.
import { arrayUnion } from '@/core/database/documents'
import { poprawnyEmail, toLowerTrimmed } from '@/core/emails'
import { escapeHtml } from '@/core/escapeHtml'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath, panelRequestsCollection, userPath } from '@/core/paths'
import { senderName } from '@/core/people/people'
import { isPolishMobile, normalizujTelefonPl } from '@/core/phoneNumbers'
import type { StatusProsby } from '@/core/records/clientPanel'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { translate } from '@/core/text'
import type { StoredRequest } from '../clientPanel/panelRecords'
import { ProviderFailure } from '../providers/contract'
import type { Services } from '../services'
import { countSending, refundSending } from '../sendingLimits'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

interface Notice {
  requestId: string
  leadId: string
  status: StatusProsby
  /** Each has a notice of its own, so that one that fails does not repeat the other. */
  channel: 'sms' | 'email'
}

const statusKeys: Record<StatusProsby, string> = {
  nowa: 'panelKlienta.st.nowa',
  zobaczona: 'panelKlienta.st.zobaczona',
  w_przygotowaniu: 'panelKlienta.st.wPrzygotowaniu',
  gotowa: 'panelKlienta.st.gotowa',
  zalatwiona: 'panelKlienta.st.zalatwiona',
}

export default job<Notice>({
  async work({ payload, ...services }) {
    const { account, documents, now } = services
    const kind = payload.channel === 'sms' ? 'free-sms' : 'letters'
    const waitSeconds = account ? (await countSending(services, kind, account)).retryAfterSeconds : 0
    if (waitSeconds > 0) {
      const later = now.getTime() + waitSeconds * 1000
      return documents.batch((batch) => enqueue(batch, 'clientPanelNotice', payload, later, account))
    }
    const claim = ['notice_claims', `${payload.requestId}_${payload.status}_${payload.channel}`]
    // One that is still there was left by a crash. The message may have gone out, and nobody gets one twice.
    if (await documents.find(claim)) return documents.delete(claim)
    await documents.set(claim, {})
    const entry = await send(services, payload).catch(async (error: unknown) => {
      await documents.delete(claim)
      if (account) await refundSending(services, kind, account)
      // Only what was surely not taken is sent again.
      if (!(error instanceof ProviderFailure) || error.isBusy) throw error
      services.log.warn({ channel: payload.channel, fault: error.message }, 'A client was not told of his request')
      return null
    })
    await documents.batch((batch) => {
      if (entry) batch.update(leadPath(payload.leadId), { history: arrayUnion(entry) })
      batch.delete(claim)
    })
  },
})

/** Gives what the client's history should say of it. */
async function send(
  { documents, providers }: Services,
  { requestId, leadId, status, channel }: Notice,
): Promise<HistoryEntry | null> {
  const request = await documents.find<StoredRequest>([panelRequestsCollection, requestId])
  const lead = await documents.find<LeadFields>(leadPath(leadId))
  // He may have gone on to the next step meanwhile, of which another notice tells.
  if (request?.status !== status || !lead) return null
  const agent = lead.agentUid ? await documents.find<UserProfile>(userPath(lead.agentUid)) : null
  const sender = senderName(agent)
  const text = translate('server.panel.requestMoved', { status: translate(statusKeys[status]).toLowerCase(), sender })

  if (channel === 'email') {
    const address = toLowerTrimmed(lead.email)
    if (!poprawnyEmail(address)) return null
    const subject = translate('server.panel.requestSubject')
    const html = `<p style="font:15px/1.5 sans-serif">${escapeHtml(text)}</p>`
    await providers.email.send({ from: sender, to: address, replyTo: agent?.email, subject, html })
    return null
  }
  if (!isPolishMobile(lead.phone)) return null
  await providers.sms.send(normalizujTelefonPl(lead.phone) ?? '', text)
  const entry = makeHistoryEntry('system', `WYSŁANO SMS (panel klienta): ${text}`, toLowerTrimmed(agent?.email))
  return { ...entry, what: ['sms', 'auto'] }
}
