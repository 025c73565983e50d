import { useState } from 'react'
import { firstAddress } from '@/core/contact/emails'
import { cardOfAdviser } from '@/core/leads/clientMarks'
import { isOwnLead } from '@/core/leads/leadAccess'
import { isAhead, openMeetings } from '@/core/leads/leadMeetings'
import { allowsScope } from '@/core/people/delegationRules'
import type { Lead, LeadMeeting } from '@/core/records/lead'
import type { Delegation, RequestUrgency, SecretariatRequest } from '@/core/records/secretariat'
import { dayAhead } from '@/core/time/today'
import { warsawTermIn } from '@/leads/contact/callRules'
import { db, readDocument } from '@/platform/database'
import { useDraft } from '@/ui/useDraft'
import { parseSecretariatDictation } from '../parseSecretariatDictation'
import { type AskedKind, recognitionSummary } from '../requestVocabulary'
import { requestPath } from '../requests'
import { answeredOnly, askedClients } from './askedClients'

/** The item of a list that the matter is about. */
export interface RequestSubject extends Pick<SecretariatRequest, 'leadId' | 'leadName'> {
  leadEmail?: string
  bossEmail?: string | null
  /** Of the meeting, for an item of the work queue. */
  id?: string
  /** Of whoever has called. */
  contactId?: string
  projectId?: string | null
  projectName?: string
}

interface Form {
  bossUid: string
  leadId: string
  kind: AskedKind
  urgency: RequestUrgency
  question: string
  date: string
  time: string
  subject: string
  message: string
  file: File | null
}

interface Start {
  bosses: readonly Delegation[]
  leads: readonly Lead[]
  item?: RequestSubject | null
  prefillQuestion?: string
}

export type RequestForm = ReturnType<typeof useRequestForm>

export function useRequestForm({ bosses, leads, item, prefillQuestion = '' }: Start) {
  const [understood, setUnderstood] = useState('')
  // Where somebody has asked for an adviser whom she doesn't serve, she says herself who is to hear of it.
  const addressee = item?.bossEmail ? bosses.find(({ bossEmail }) => bossEmail === item.bossEmail) : bosses[0]
  const opened = (_: string, begunAt: Date): Form => ({
    bossUid: addressee?.bossUid ?? '',
    leadId: item?.leadId ?? '',
    kind: 'decision',
    urgency: 'normal',
    question: prefillQuestion,
    date: dayAhead(begunAt),
    time: '10:00',
    subject: '',
    message: '',
    file: null,
  })
  const subject = [item?.leadId, item?.id, item?.contactId].join(' ')
  const [form, setForm, draft] = useDraft('request', subject, opened, {
    secret: () => ['file'],
    findStored: (id) => readDocument(db, requestPath(id)),
    addressee: 'bossUid',
  })
  const bossOf = (uid: string) => bosses.find(({ bossUid }) => bossUid === uid)
  const boss = bossOf(form.bossUid)
  const lead = leads.find(({ id }) => id === form.leadId)
  const isOthersClient = !!form.leadId && !!boss && !isClientOf(boss, lead, item)

  const change = (changes: Partial<Form>) => setForm((all) => ({ ...all, ...changes }))

  /** Fills what it recognises. A client named in the sentence is looked for among those of the adviser named in it. */
  function hear(sentence: string) {
    const named = bossOf(parseSecretariatDictation(sentence, { bosses }).bossUid ?? form.bossUid)
    const heard = parseSecretariatDictation(sentence, { bosses, leads: askedClients(leads, named) })
    setForm((all) => {
      const addressed = heard.bossUid ? withBoss(all, heard.bossUid, item, leads) : all
      const next = heard.kind ? withKind(addressed, heard.kind) : addressed
      return {
        ...next,
        ...(heard.leadId && !item?.leadId && { leadId: heard.leadId }),
        ...(heard.urgency && next.kind !== 'info' && { urgency: heard.urgency }),
        ...(heard.kind === 'email_approval' ? { message: heard.content } : { question: heard.content }),
      }
    })
    setUnderstood(recognitionSummary(heard))
  }

  return {
    ...form,
    draft,
    kind: isOthersClient && !answeredOnly.includes(form.kind) ? 'decision' : form.kind,
    boss,
    isOthersClient,
    /** She needs nobody's consent to move an appointment with the client. */
    mayMoveHerself: allowsScope(
      bosses.find((one) => isClientOf(one, lead, item)),
      'calendar',
    ),
    bossName: boss?.bossName || boss?.bossEmail || '',
    leadName: item?.leadName || lead?.name || '',
    leadEmail: item?.leadEmail || firstAddress(lead?.email),
    /** What the adviser's consent to a new date moves. */
    meeting: lead && meetingMeant(lead, item),
    /** A file joins the client's documents where the adviser lets her see to them. */
    keepsFile: !!lead && allowsScope(boss, 'clients', 'notes'),
    understood,
    change,
    hear,
    chooseKind: (kind: AskedKind) => setForm((all) => withKind(all, kind)),
    chooseBoss: (bossUid: string) => setForm((all) => withBoss(all, bossUid, item, leads)),
  }
}

function isClientOf(
  { bossUid, bossEmail }: Delegation,
  lead: Lead | undefined,
  item: RequestSubject | null | undefined,
): boolean {
  if (lead) return isOwnLead(lead, { uid: bossUid, email: bossEmail })
  return !item?.bossEmail || item.bossEmail === bossEmail
}

/** The one from which the window was opened, or else the client's only one to come. */
function meetingMeant(lead: Lead, item: RequestSubject | null | undefined): LeadMeeting | undefined {
  const named = lead.meetings?.find(({ id }) => id === item?.id)
  if (named) return named
  const coming = openMeetings(lead).filter((meeting) => isAhead(meeting, warsawTermIn(0)))
  return coming.length === 1 ? coming[0] : undefined
}

/** What needs no decision wakes nobody. */
function withKind(form: Form, kind: AskedKind): Form {
  if (kind === 'info') return { ...form, kind, urgency: 'fyi' }
  return { ...form, kind, urgency: form.urgency === 'fyi' ? 'normal' : form.urgency }
}

/** A client chosen from another adviser's list must not go along, and an appointment stays on the card where it stands. */
function withBoss(form: Form, bossUid: string, item: Start['item'], leads: readonly Lead[]): Form {
  if (bossUid === form.bossUid) return form
  const leadId = item?.leadId ?? ''
  return { ...form, bossUid, leadId: item?.id ? leadId : cardOfAdviser(bossUid, leadId, leads) }
}
