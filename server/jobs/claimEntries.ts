// Claims noted beside an insured person become cases once the client's agent has the whole claims module.
import { documentId, where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { zdarzenieSprawy } from '@/core/claims/caseRecord'
import { mirrorPath, newMirror, withMirrorIds } from '@/core/claims/deadlineMirrors'
import { caseOfEntry, entriesToMove, withMovedEntries } from '@/core/claims/portfolioEntries'
import { newId } from '@/core/ids'
import {
  claimPartPath,
  claimPath,
  hardDeadlinesCollection,
  leadPath,
  leadsCollection,
  systemConfigPath,
} from '@/core/paths'
import { hasPilotAccess } from '@/core/people/rollout'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { LeadFields } from '@/core/records/lead'
import type { SystemConfig } from '@/core/records/systemConfig'
import { dzisIso } from '@/core/time/today'
import type { Documents, Follower, Reader } from '../database/contract'
import { enqueue } from './frame/enqueue'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

interface Order {
  /** Without it, all clients. */
  leadId?: string
}

async function hasEntriesToMove(lead: LeadFields, documents: Pick<Reader, 'find'>): Promise<boolean> {
  const { agentUid, agentEmail: email, orgId, deleted } = lead
  if (deleted || !agentUid || entriesToMove(lead).length === 0) return false
  const config = await documents.find<SystemConfig>(systemConfigPath())
  return hasPilotAccess({ email, orgId, konfig: config?.pilotSzkody })
}

const noticeEntries: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (after && (await hasEntriesToMove(after, tx))) enqueue(tx, 'claimEntries', { leadId: id } satisfies Order)
  },
}

const noticeOpening: Follower<SystemConfig> = {
  collection: 'artifacts/*/public',
  copyFormat: null,
  follow({ before, after }, tx) {
    if (after?.pilotSzkody?.pelny && !sameValue(before?.pilotSzkody, after.pilotSzkody)) enqueue(tx, 'claimEntries', {})
  },
}

/** The write that moves them is followed in its turn, so what is left comes next. */
const mostAtOnce = 100

async function moveEntries(documents: Documents, leadId: string, now: Date): Promise<void> {
  const reminders = await documents.list<HardDeadline>([hardDeadlinesCollection], [where('leadId', '==', leadId)])
  await documents.transaction(async (tx) => {
    const lead = await tx.find<LeadFields>(leadPath(leadId))
    if (!lead || !(await hasEntriesToMove(lead, tx))) return
    const author = { user: { uid: lead.agentUid!, email: lead.agentEmail ?? '' } }
    const entries = entriesToMove(lead).slice(0, mostAtOnce)
    const caseIds = new Map(entries.map((found) => [found.entry, newId()]))
    for (const found of entries) {
      const id = caseIds.get(found.entry)!
      const claim = withMirrorIds(caseOfEntry(author, lead, found, now), id)
      tx.create(claimPath(id), claim)
      const event = { typ: 'migracja', meta: { status: claim.status } } as const
      tx.create(claimPartPath(id, 'zdarzenia', newId()), zdarzenieSprawy(author, claim, event, now))
      for (const deadline of claim.terminy)
        if (deadline.data >= dzisIso(now))
          tx.set(mirrorPath(id, deadline.rodzaj), newMirror(author, id, claim, deadline, now))
      // The case reminds of the report from now on.
      for (const { id: reminderId, szkodaId, kind, date, status } of reminders)
        if (!szkodaId && kind === 'szkoda' && status === 'active' && date === found.entry.zglosDo)
          tx.delete([hardDeadlinesCollection, reminderId])
    }
    tx.update(leadPath(leadId), withMovedEntries(lead, caseIds))
  })
}

export default job<Order>({
  followers: [noticeEntries, noticeOpening],
  async work({ documents, payload: { leadId }, now }) {
    if (leadId) return moveEntries(documents, leadId, now)
    await forEachMatching<LeadFields>(documents, [leadsCollection], where(documentId, '>', ''), async (lead) => {
      if (await hasEntriesToMove(lead, documents)) await moveEntries(documents, lead.id, now)
    })
  },
})
