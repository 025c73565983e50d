import { createHash } from 'node:crypto'
import { z } from 'zod'
import { arrayUnion, type Stored, type Transaction, where } from '@/core/database/documents'
import { mayWriteTo } from '@/core/leads/consents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import {
  claimsCollection,
  leadIndexCollection,
  leadPath,
  panelAccessCollection,
  panelPoliciesCollection,
  panelRequestsCollection,
  userPath,
} from '@/core/database/paths'
import { senderName } from '@/core/people/people'
import { clientPolicies } from '@/core/policies/policies'
import { mobileIn } from '@/core/contact/phoneNumbers'
import type { SprawaSzkody } from '@/core/records/claim'
import type { KandydatDoPanelu, StanPaneluKlienta } from '@/core/records/clientPanel'
import type { HistoryEntry, Lead, LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { ownsLead } from '../../../access/leadRights'
import { clientView } from '../../../clientPanel/clientView'
import type { StoredAccess, StoredPolicy, StoredRequest } from '../../../clientPanel/panelRecords'
import { forEachMatching } from '../../../jobs/frame/forEachMatching'
import { mayReach } from '../../../mayReach'
import { unsureEntry } from '../../../noteUnsent'
import { say, sayTo } from '../../../say'
import { sendNow } from '../../../sendNow'
import { signatureOf } from '../../../signedLinks'
import { leadFor } from '../../frame/leadFor'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { perDay } from '../../frame/throttle'
import { withClient } from './withClient'

const leadId = z.string().min(1).max(200)
const invitationDays = 14
const most = 20
/** Well within the time of a call: else the agent would hear of a failure, and invite those once more who were. */
const turnMs = 15_000

const stateBody = z.object({ akcja: z.literal('stan'), leadId })
const inviteBody = z.object({ akcja: z.literal('zapros'), leadId, podglad: z.boolean().optional() })
const previewBody = z.object({ akcja: z.literal('podglad'), leadId })
const statusBody = z.object({ akcja: z.enum(['wstrzymaj', 'wznow']), leadId })
const candidatesBody = z.object({ akcja: z.literal('kandydaci') })
const manyBody = z.object({ akcja: z.literal('zaprosWielu'), leadIds: z.array(leadId).min(1).max(most) })
export const accessBody = z.discriminatedUnion('akcja', [
  stateBody,
  inviteBody,
  previewBody,
  statusBody,
  candidatesBody,
  manyBody,
])

type CallWith<Body extends z.ZodType> = Call<'signed-in', z.output<Body>>

const accessPath = (id: string) => [panelAccessCollection, id]

function ofLead<T>({ documents }: Pick<Call, 'documents'>, collection: string, id: string) {
  return documents.list<T>([collection], [where('leadId', '==', id)])
}

/** Nobody opens the portal of one who is deleted for good. */
async function clientFor(call: Call<'signed-in', { leadId: string }>): Promise<Lead> {
  const lead = await leadFor(call, ownsLead)
  if (lead.isSystemHidden) throw new Refusal(400, say('server.unknownRecord'))
  return lead
}

async function state(call: CallWith<typeof stateBody>): Promise<StanPaneluKlienta> {
  const lead = await clientFor(call)
  const [access, requests, policies] = await Promise.all([
    call.documents.find<StoredAccess>(accessPath(lead.id)),
    ofLead<StoredRequest>(call, panelRequestsCollection, lead.id),
    ofLead<StoredPolicy>(call, panelPoliciesCollection, lead.id),
  ])
  return {
    dostep: access
      ? {
          status: access.status,
          ostatnioAt: access.ostatnioAt,
          zaproszenieWygasa: access.zaproszenieWygasa,
          numerZmieniony: access.telefon !== mobileIn(lead.phone),
        }
      : { status: 'brak' },
    maTelefon: mobileIn(lead.phone) !== null,
    prosby: requests.toSorted((a, b) => b.kiedy.localeCompare(a.kiedy)).map((request) => withClient(request, lead)),
    polisyWlasne: policies.map(({ orgId: _office, agentUid: _agent, leadId: _lead, ...policy }) => policy),
  }
}

async function preview(call: CallWith<typeof previewBody>) {
  const lead = await clientFor(call)
  const [policies, claims] = await Promise.all([
    ofLead<StoredPolicy>(call, panelPoliciesCollection, lead.id),
    ofLead<SprawaSzkody>(call, claimsCollection, lead.id),
  ])
  return { widok: clientView(lead, policies, claims) }
}

/** The preview shows the very link that will go out, so it is worked out, not drawn. */
async function invitationFor(call: CallWith<typeof inviteBody> | CallWith<typeof manyBody>, lead: Lead) {
  const { caller, documents, secret, settings } = call
  if (!settings.CLIENT_PORTAL_URL) throw new Refusal(501, say('server.panel.noPortal'))
  if (!mobileIn(lead.phone)) throw new Refusal(400, say('panelKlienta.brakTelefonu'))
  const former = await documents.find<StoredAccess>(accessPath(lead.id))
  if (former?.status === 'wstrzymany') throw new Refusal(409, say('server.panel.suspended'))

  const zaproszen = (former?.zaproszen ?? 0) + 1
  const telefon = mobileIn(lead.phone) ?? ''
  // By the number too: an SMS to a mistyped one may have left unnoticed, and its link must not be the next one's.
  const token = signatureOf(secret, 'client-panel', `${lead.id}\n${zaproszen}\n${telefon}`)
  const agent = await documents.find<UserProfile>(userPath(lead.agentUid || caller.uid))
  const link = `${settings.CLIENT_PORTAL_URL}/zaproszenie/${token}`
  const sms = sayTo(agent)('server.panel.invitationSms', { sender: senderName(agent), link })
  // A club may have another chairman by now: he begins anew, and whoever had the old number sees its policies no longer.
  const isSameNumber = former?.telefon === telefon
  const sesjeOd = former && !isSameNumber ? nowIso() : former?.sesjeOd
  const access: StoredAccess = {
    leadId: lead.id,
    orgId: lead.orgId ?? '',
    agentUid: lead.agentUid ?? '',
    status: isSameNumber && former.status === 'aktywny' ? 'aktywny' : 'zaproszony',
    telefon,
    zaproszen,
    tokenHash: createHash('sha256').update(token).digest('hex'),
    zaproszenieWygasa: nowIso(Date.now() + invitationDays * msPerDay),
    ...(isSameNumber && former.ostatnioAt && { ostatnioAt: former.ostatnioAt }),
    ...(sesjeOd && { sesjeOd }),
  }
  return { telefon, sms, access, former }
}

/** Without the text: it holds the client's own link. */
const invitation = 'SMS: zaproszenie do panelu klienta'

async function send(call: CallWith<typeof inviteBody> | CallWith<typeof manyBody>, lead: Lead): Promise<void> {
  const { uid, email } = call.caller
  const { telefon, sms, access, former } = await invitationFor(call, lead)
  const path = accessPath(lead.id)
  const note = (tx: Transaction, entry: HistoryEntry) => tx.update(leadPath(lead.id), { history: arrayUnion(entry) })
  await sendNow(call, {
    message: { channel: 'sms', to: telefon, text: sms, id: `panel ${access.tokenHash} ${telefon}`, holdsSecret: true },
    counts: [[['panel-invitations', uid], perDay('LIMIT_PANEL_INVITATIONS_PER_DAY')]],
    // Counted once it has surely left: until then the next one is the same, with the same link.
    store: (tx) => tx.set(path, { ...access, zaproszen: access.zaproszen - 1 }),
    left(tx) {
      tx.update(path, { zaproszen: access.zaproszen })
      note(tx, { ...makeHistoryEntry('system', `WYSŁANO ${invitation}`, email), what: ['sms', 'auto'] })
    },
    unsure(tx, why) {
      note(tx, unsureEntry(invitation, email))
      return why
    },
    cannot(tx, why) {
      if (former) tx.set(path, former)
      else tx.delete(path)
      return why
    },
  })
}

async function invite(call: CallWith<typeof inviteBody>) {
  const lead = await clientFor(call)
  if (!call.body.podglad) return send(call, lead)
  const { telefon, sms } = await invitationFor(call, lead)
  return { telefon, sms }
}

async function inviteMany(call: CallWith<typeof manyBody>) {
  const wyniki: { leadId: string; ok: boolean; message?: string; mayHaveLeft?: boolean }[] = []
  const stopAt = Date.now() + turnMs
  for (const id of new Set(call.body.leadIds)) {
    if (Date.now() > stopAt) {
      wyniki.push({ leadId: id, ok: false, message: say('server.busy') })
      continue
    }
    try {
      const lead = await clientFor({ ...call, body: { leadId: id } })
      const from = { uid: lead.agentUid || call.caller.uid, orgId: lead.orgId }
      if (!(await mayReach(call.documents, { purpose: 'campaign', to: lead.phone ?? '', from, lead })))
        throw new Refusal(409, say('server.panel.refusedContact'))
      await send(call, lead)
      wyniki.push({ leadId: id, ok: true })
    } catch (error) {
      if (!(error instanceof Refusal)) call.log.warn({ error: errorMessage(error) }, 'A client was not invited')
      const { message, fields } = error instanceof Refusal ? error : new Refusal(502, say('server.outsideFailed'))
      wyniki.push({ leadId: id, ok: false, message, mayHaveLeft: fields.mayHaveLeft === true })
    }
  }
  return { wyslano: wyniki.filter(({ ok }) => ok).length, wyniki }
}

async function changeStatus(call: CallWith<typeof statusBody>) {
  const { id } = await clientFor(call)
  await call.documents.transaction(async (tx) => {
    const access = await tx.find<StoredAccess>(accessPath(id))
    if (!access) throw new Refusal(409, say('panelKlienta.status.brak'))
    const isSuspended = access.status === 'wstrzymany'
    if (call.body.akcja === 'wstrzymaj') tx.update(accessPath(id), { status: 'wstrzymany', sesjeOd: nowIso() })
    else if (isSuspended) tx.update(accessPath(id), { status: access.ostatnioAt ? 'aktywny' : 'zaproszony' })
  })
}

async function candidates({ caller, documents, settings }: CallWith<typeof candidatesBody>) {
  const { uid } = caller.actors.at(-1) ?? caller
  const kandydaci: KandydatDoPanelu[] = []
  const own = where('agentUid', '==', uid)
  await forEachMatching<LeadIndexRecord>(
    documents,
    [leadIndexCollection],
    own,
    async (lead: Stored<LeadIndexRecord>) => {
      const status = lead.panelKlienta?.status ?? 'brak'
      if (!isCountedClient(lead) || status === 'aktywny') return
      if (!mobileIn(lead.phone) || !mayWriteTo(lead, 'campaign')) return
      kandydaci.push({
        leadId: lead.id,
        nazwa: lead.name ?? '',
        telefon: lead.phone ?? '',
        polis: clientPolicies(lead).length,
        status: status === 'zaproszony' || status === 'wstrzymany' ? status : '',
      })
    },
  )
  kandydaci.sort((a, b) => b.polis - a.polis || a.nazwa.localeCompare(b.nazwa, 'pl'))
  return { kandydaci, limitDzienny: settings.LIMIT_PANEL_INVITATIONS_PER_DAY }
}

export const accessActions = { state, preview, invite, inviteMany, changeStatus, candidates }
