import { z } from 'zod'
import { allOf, anyOf, documentIdIn, orderBy, type Stored, where } from '@/core/database/documents'
import { maskLeadForManager } from '@/core/leads/maskLead'
import { leadIndexCollection, panelPoliciesCollection, panelRequestsCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail, senderName } from '@/core/people/people'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import { statusyProsby } from '@/core/records/clientPanel'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { mayReadLead, ownsLead } from '../../../access/leadRights'
import type { Caller } from '../../../access/caller'
import { field } from '../../../access/conditions'
import type { StoredPolicy, StoredRequest } from '../../../clientPanel/panelRecords'
import { latestAndOpen } from '../../../database/latestAndOpen'
import { enqueue } from '../../../jobs/frame/enqueue'
import { pushTo } from '../../../pushTo'
import { say, sayTo } from '../../../say'
import { leadFor } from '../../frame/leadFor'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { ofHiddenClient, withClient } from './withClient'

const id = z.string().min(1).max(200)

const inboxBody = z.object({ akcja: z.literal('skrzynka'), biuro: z.boolean().catch(false) })
const statusBody = z.object({
  akcja: z.literal('prosbaStatus'),
  leadId: id,
  id,
  status: z.enum(statusyProsby).exclude(['nowa']),
})
const handOverBody = z.object({ akcja: z.literal('prosbaPrzekaz'), leadId: id, id, uid: id })
const policyBody = z.object({ akcja: z.literal('polisaPrzeniesiona'), leadId: id, id })
export const requestBody = z.discriminatedUnion('akcja', [inboxBody, statusBody, handOverBody, policyBody])

type CallWith<Body extends z.ZodType> = Call<'signed-in', z.output<Body>>

const most = 500
const openStatuses = statusyProsby.filter((status) => status !== 'zalatwiona')

/**
 * His own clients' requests and those handed to him, or all of the office's for its manager: the latest, and all that
 * still wait.
 */
async function inbox({ body, caller, documents }: CallWith<typeof inboxBody>) {
  const me = caller.actors.at(-1) ?? caller
  if (body.biuro && !me.managedOffice) throw new Refusal(403, say('server.noRight'))
  const isHandedToHim = allOf(where('prowadzi.uid', '==', me.uid), field('orgId').is(me.office))
  const mine = anyOf(where('agentUid', '==', me.uid), isHandedToHim)
  const whose = body.biuro ? where('orgId', '==', me.managedOffice) : mine
  const newestFirst = [whose, orderBy('kiedy', 'desc')]
  const isOpen = where('status', 'in', openStatuses)
  const requests = await latestAndOpen<StoredRequest>(documents, [panelRequestsCollection], newestFirst, isOpen, most)
  const leadIds = [...new Set(requests.map(({ leadId }) => leadId))]
  const leads =
    leadIds.length > 0 ? await documents.list<LeadIndexRecord>([leadIndexCollection], [documentIdIn(leadIds)]) : []
  const byId = new Map(leads.map((lead) => [lead.id, lead]))
  const prosby = requests.map((request) => {
    const lead = byId.get(request.leadId)
    // Whoever was handed the request must know whom it is about.
    const shown = lead && request.prowadzi?.uid !== me.uid && maskLeadForManager(lead, me, body.biuro, me.organization)
    const prosba = withClient(request, lead)
    return {
      ...(shown && shown !== lead ? ofHiddenClient(prosba, shown) : prosba),
      ...(!(lead && mayReadLead(caller, lead)) && { bezKarty: true }),
    }
  })
  return { prosby }
}

/** Whoever was handed it works on it while he is in the office. */
function worksOnRequest({ actors }: Pick<Caller, 'actors'>, { agentUid, orgId, prowadzi }: StoredRequest): boolean {
  return actors.some(
    ({ uid, isSuperAdmin, manages, belongsTo }) =>
      uid === agentUid || (uid === prowadzi?.uid && belongsTo(orgId)) || isSuperAdmin || manages(orgId),
  )
}

function demandRequest(
  caller: Caller,
  body: { leadId: string },
  request: Stored<StoredRequest> | null,
): Stored<StoredRequest> {
  if (request?.leadId !== body.leadId) throw new Refusal(400, say('server.unknownRecord'))
  if (!worksOnRequest(caller, request)) throw new Refusal(403, say('server.noRight'))
  return request
}

async function changeStatus({ body, caller, documents }: CallWith<typeof statusBody>) {
  const path = [panelRequestsCollection, body.id]
  const me = { uid: caller.uid, imie: nazwaLubEmail(caller.profile) || caller.email }
  await documents.transaction(async (tx) => {
    const request = demandRequest(caller, body, await tx.find<StoredRequest>(path))
    const { leadId, status } = body
    if (request.status === status) return
    const { powiadomiono = [] } = request
    const isNews = !powiadomiono.includes(status)
    tx.update(path, {
      status,
      prowadzi: request.prowadzi ?? me,
      ...(isNews && { powiadomiono: [...powiadomiono, status] }),
    })
    if (!isNews) return
    const tell = (channel: 'email' | 'sms') =>
      enqueue(tx, 'clientPanelNotice', { requestId: body.id, leadId, status, channel }, undefined, caller.uid)
    tell('email')
    if (status === 'gotowa') tell('sms')
  })
}

async function handOver(call: CallWith<typeof handOverBody>) {
  const { body, caller, documents } = call
  const path = [panelRequestsCollection, body.id]
  const colleague = await documents.find<UserProfile>(userPath(body.uid))
  await documents.transaction(async (tx) => {
    const { orgId } = demandRequest(caller, body, await tx.find<StoredRequest>(path))
    const isColleague = colleague && !colleague.isBlocked && isRealOfficeId(orgId) && officeIdOf(colleague) === orgId
    if (!isColleague) throw new Refusal(400, say('server.panel.noColleague'))
    tx.update(path, { prowadzi: { uid: colleague.id, imie: nazwaLubEmail(colleague) } })
  })
  const t = sayTo(colleague)
  const message = {
    type: 'CLIENT_REQUEST',
    title: t('server.panel.handedOverTitle'),
    body: t('server.panel.handedOver', { sender: senderName(caller.profile) || caller.email }),
    data: { leadId: body.leadId },
  }
  await pushTo(call, colleague, message, caller.uid).catch((error: unknown) =>
    call.log.warn({ error: String(error) }, 'A push about a client request failed'),
  )
}

/** Done as well when it was gone already: the answer to the first call may have been lost. */
async function policyTaken(call: CallWith<typeof policyBody>) {
  const lead = await leadFor(call, ownsLead)
  const path = [panelPoliciesCollection, call.body.id]
  const policy = await call.documents.find<StoredPolicy>(path)
  if (policy?.leadId === lead.id) await call.documents.delete(path)
}

export const requestActions = { inbox, changeStatus, handOver, policyTaken }
