import type { LeadMeeting } from '@/core/records/lead'
import { section } from '@/core/texts/text'
import type { Database } from '@/platform/database'
import { uploadOfficeDocumentFile } from '../officeFiles'
import { type AlongWithRequest, createSecretariatRequest, refuseWhatIsOver } from '../requests'
import type { RequestForm, RequestSubject } from './useRequestForm'

const text = section('sek.RequestToBossModal')

/** The assistant who asks. */
export interface Asker {
  uid: string
  email: string
  name?: string | null
}

export interface Fault {
  field: 'boss' | 'message' | 'question' | 'date'
  textKey: string
}

/** The first thing that is missing. */
export function findFault(form: RequestForm): Fault | null {
  if (!form.boss) return { field: 'boss', textKey: 'sek.RequestToBossModal.walidacjaDoKogo' }
  if (form.kind === 'email_approval') {
    if (!form.leadEmail) return { field: 'message', textKey: 'sek.RequestToBossModal.walidacjaBrakMaila' }
    return form.message.trim() ? null : { field: 'message', textKey: 'sek.RequestToBossModal.walidacjaTresc' }
  }
  if (!form.question.trim()) return { field: 'question', textKey: 'sek.RequestToBossModal.walidacjaOCoChodzi' }
  return form.kind === 'reschedule' && !form.date
    ? { field: 'date', textKey: 'sek.RequestToBossModal.walidacjaData' }
    : null
}

const termOf = ({ date = '', time = '' }: LeadMeeting) => ({ date, time })

interface Sending {
  user: Asker
  orgId: string
  item?: RequestSubject | null
  along?: AlongWithRequest
  id?: string
}

/** Gives the request's id. */
export async function sendRequest(
  db: Database,
  form: RequestForm,
  { user, orgId, item, along, id }: Sending,
): Promise<string> {
  const { boss, kind, file, leadName, leadEmail } = form
  const leadId = form.leadId || null
  const subject = form.subject.trim()
  const isMail = kind === 'email_approval'
  if (kind === 'reschedule') refuseWhatIsOver(form)
  const attachment = file && (await uploadOfficeDocumentFile(db, { file, leadId, actorEmail: user.email, orgId }))

  const asked = {
    orgId,
    bossUid: boss?.bossUid ?? '',
    bossEmail: boss?.bossEmail ?? '',
    bossName: form.bossName,
    assistantUid: user.uid,
    assistantEmail: user.email,
    assistantName: user.name || user.email,
    leadId,
    leadName,
    leadEmail,
    ...(item?.projectId && { projectId: item.projectId, projectName: item.projectName }),
    meetingId: (kind === 'reschedule' && form.meeting?.id) || (item?.id ?? null),
    kind,
    urgency: form.urgency,
    question: form.question.trim() || (isMail ? text('mailDoKlienta', { temat: subject || text('bezTematu') }) : ''),
    proposal: kind === 'reschedule' ? { date: form.date, time: form.time } : null,
    replaces: kind === 'reschedule' && form.meeting ? termOf(form.meeting) : undefined,
    draft: isMail ? { subject, message: form.message.trim() } : null,
    attachment,
  }
  return createSecretariatRequest(db, asked, along, id)
}
