// What an assistant puts to her adviser, as it is stored first.
import { toLowerTrimmed } from '../contact/emails'
import type { SecretariatRequest } from '../records/secretariat'
import type { Moment } from '../time/readTimes'
import { nowIso } from '../time/today'

type Asked = Pick<SecretariatRequest, 'bossUid' | 'bossEmail' | 'assistantUid' | 'assistantEmail' | 'question'>
type MayBeAsked = Pick<
  SecretariatRequest,
  | 'orgId'
  | 'bossName'
  | 'assistantName'
  | 'leadId'
  | 'leadName'
  | 'leadEmail'
  | 'projectId'
  | 'projectName'
  | 'kind'
  | 'urgency'
  | 'proposal'
  | 'replaces'
  | 'draft'
  | 'substitute'
  | 'attachment'
  | 'meetingId'
>
export type NewRequest = Asked & Partial<MayBeAsked>

export function newSecretariatRequest(asked: NewRequest, now: Moment = Date.now()): SecretariatRequest {
  const kind = asked.kind ?? 'decision'
  return {
    orgId: asked.orgId ?? '',
    bossUid: asked.bossUid,
    bossEmail: toLowerTrimmed(asked.bossEmail),
    bossName: asked.bossName ?? '',
    assistantUid: asked.assistantUid,
    assistantEmail: toLowerTrimmed(asked.assistantEmail),
    assistantName: asked.assistantName ?? '',
    leadId: asked.leadId || null,
    leadName: asked.leadName ?? '',
    leadEmail: toLowerTrimmed(asked.leadEmail),
    ...(asked.projectId && { projectId: asked.projectId, projectName: asked.projectName ?? '' }),
    question: asked.question,
    kind,
    urgency: kind === 'info' ? 'fyi' : (asked.urgency ?? 'normal'),
    proposal: asked.proposal ?? null,
    ...(asked.replaces && { replaces: asked.replaces }),
    draft: asked.draft ?? null,
    substitute: asked.substitute ?? null,
    attachment: asked.attachment ?? null,
    meetingId: asked.meetingId || null,
    status: 'open',
    createdAt: nowIso(now),
    seenAt: null,
    notifiedAt: null,
    escalatedAt: null,
    decision: null,
    decidedAt: null,
    decidedBy: null,
    answer: '',
    messages: [],
    unreadForBoss: false,
    unreadForAssistant: false,
  }
}
