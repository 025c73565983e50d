// Tells a client that his agent has moved on with what he asked for in the portal.
import { arrayUnion, type Stored } from '@/core/database/documents'
import { firstAddress, toLowerTrimmed } from '@/core/contact/emails'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { isLentTo } from '@/core/leads/leadAccess'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadDisplayName } from '@/core/leads/leadNames'
import { leadPath, panelRequestsCollection, userPath } from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import { mobileIn } from '@/core/contact/phoneNumbers'
import type { StatusProsby } from '@/core/records/clientPanel'
import type { HistoryEntry, LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import type { StoredRequest } from '../clientPanel/panelRecords'
import type { Documents } from '../database/contract'
import { noteUnsent } from '../noteUnsent'
import { ProviderFailure } from '../providers/contract'
import type { Services } from '../services'
import { countSending, refundSending } from '../sendingLimits'
import { sendsSms } from '../settings'
import { job } from './frame/job'
import { sayTo } from '../say'

interface Notice {
  requestId: string
  leadId: string
  status: StatusProsby
  /** Each has a notice of its own, so that one that fails does not repeat the other. */
  channel: 'sms' | 'email'
}

/** Stands while a notice is handed over: one that is still there later was left by a crash. */
interface Claim {
  at?: string
}

const claimPath = ({ requestId, status, channel }: Notice) => ['notice_claims', `${requestId}_${status}_${channel}`]

/** The gateway takes an SMS once within a day. Of a mail nobody can tell whether it has gone out. */
function mayRepeat({ channel }: Notice, { at = '' }: Claim, now: Date): boolean {
  return channel === 'sms' && now.getTime() - Date.parse(at) < msPerDay
}

const statusKeys: Record<StatusProsby, string> = {
  nowa: 'panelKlienta.st.nowa',
  zobaczona: 'panelKlienta.st.zobaczona',
  w_przygotowaniu: 'panelKlienta.st.wPrzygotowaniu',
  gotowa: 'panelKlienta.st.gotowa',
  zalatwiona: 'panelKlienta.st.zalatwiona',
}

export default job<Notice>({
  isMessage: true,
  async work({ payload, ...services }) {
    const { account, documents, now } = services
    const kind = payload.channel === 'sms' ? 'free-sms' : 'letters'
    const waitSeconds = account ? (await countSending(services, kind, account)).retryAfterSeconds : 0
    if (waitSeconds > 0) return now.getTime() + waitSeconds * 1000
    const claim = claimPath(payload)
    const brokenOff = await documents.find<Claim>(claim)
    if (brokenOff && !mayRepeat(payload, brokenOff, now)) {
      throw new ProviderFailure(`${payload.channel}: broken off while it was handed over`)
    }
    await documents.set(claim, { at: nowIso(now) } satisfies Claim)
    const entry = await send({ ...services, account }, payload).catch(async (error: unknown) => {
      const { isBusy = false, mayHaveLeft = false } = error instanceof ProviderFailure ? error : {}
      // It stays claimed, and so it is told as one that may have gone out.
      if (!mayHaveLeft) await documents.delete(claim)
      // Sent once more, it counts again.
      if (account && (isBusy || !mayHaveLeft)) await refundSending(services, kind, account)
      throw error
    })
    await documents.batch((batch) => {
      if (entry) batch.update(leadPath(payload.leadId), { history: arrayUnion(entry) })
      batch.delete(claim)
    })
  },
  async giveUp({ account, documents, payload, wasRestored }) {
    const { requestId, leadId, channel } = payload
    const mayHaveLeft = (await documents.find(claimPath(payload))) !== null
    await documents.delete(claimPath(payload))
    const lead = await documents.find<LeadFields>(leadPath(leadId))
    const request = await documents.find<StoredRequest>([panelRequestsCollection, requestId])
    const agent = lead && (await senderOf(documents, lead, request, account))
    if (!lead || !agent) return
    const message = `${channel === 'sms' ? 'SMS' : 'E-mail'} (panel klienta)`
    const unsent = { message, to: leadDisplayName(lead), leadId, senderEmail: agent.email }
    await noteUnsent(documents, { ...unsent, wasRestored, mayHaveLeft })
  },
})

/** The client answers whoever works on his request, who may stand in for an adviser on holiday. */
async function senderOf(
  documents: Documents,
  lead: LeadFields,
  request: StoredRequest | null,
  account: string | undefined,
): Promise<Stored<UserProfile> | null> {
  const author = account ? await documents.find<UserProfile>(userPath(account)) : null
  if (author && (request?.prowadzi?.uid === author.id || isLentTo(lead, author))) return author
  return lead.agentUid ? documents.find<UserProfile>(userPath(lead.agentUid)) : null
}

/** Gives what the client's history should say of it. */
async function send(
  { account, documents, providers, settings }: Services & { account?: string },
  { requestId, leadId, status, channel }: Notice,
): Promise<HistoryEntry | null> {
  const request = await documents.find<StoredRequest>([panelRequestsCollection, requestId])
  const lead = await documents.find<LeadFields>(leadPath(leadId))
  // He may have gone on to the next step meanwhile, of which another notice tells.
  if (request?.status !== status || !lead) return null
  const agent = await senderOf(documents, lead, request, account)
  const sender = senderName(agent)
  const t = sayTo(agent)
  const text = t('server.panel.requestMoved', { status: t(statusKeys[status]).toLowerCase(), sender })

  if (channel === 'email') {
    const address = firstAddress(lead.email)
    if (!address) return null
    const subject = t('server.panel.requestSubject')
    const html = `<p style="font:15px/1.5 sans-serif">${escapeHtml(text)}</p>`
    await providers.email.send({ from: sender, to: address, replyTo: agent?.email, subject, html, isQueued: true })
    return null
  }
  const phone = mobileIn(lead.phone)
  if (!phone) return null
  await providers.sms.send(phone, text, { id: `${requestId}_${status}` })
  if (!sendsSms(settings)) return null
  const entry = makeHistoryEntry('system', `WYSŁANO SMS (panel klienta): ${text}`, toLowerTrimmed(agent?.email))
  return { ...entry, what: ['sms', 'auto'] }
}
