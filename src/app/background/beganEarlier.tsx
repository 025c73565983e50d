import { useEffect, useEffectEvent, useRef } from 'react'
import { isSaleStored } from '@/leads/sale/saleChanges'
import { saleDetailsOf } from '@/leads/sale/saleForm'
import type { LeadMeeting, LoadedLead } from '@/core/records/lead'
import { errorCode } from '@/core/texts/userError'
import { type FormName, keepForm, keptForm, keptForms } from '@/platform/keptForms'
import type { QuickCalendarForm } from '@/leads/emptyForms'
import { fetchFullLead } from '@/leads/leadData'
import { startedCall } from '@/leads/contact/startedCall'
import { giveBackOrphans, keptWindow, noteSubject, sendKeptNotes } from '@/leads/keptNotes'
import { isSettled } from '@/leads/meetings/saveMeeting'
import { takeLeftUnread } from '@/leads/unreadNotes'
import { db } from '@/platform/database'
import { hearLeftRecordings } from '@/platform/keptRecordings'
import { readLateNote } from '../handlers/captureHandlers'
import { planMeeting } from '../handlers/cardHandlers'
import { openSale } from '../handlers/leadChanges'
import { nameOfClient } from '../handlers/nameOfClient'
import type { KeptEntry, KeptMeeting, KeptOutcome, KeptSale } from '../state/keptWindows'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

const askAgainMs = 3 * 60_000

/** Also one who is in no list. Null when he is gone, undefined when nobody can tell. */
async function findClient({ leads }: Root, leadId: string): Promise<LoadedLead | null | undefined> {
  const listed = leads.find(({ id }) => id === leadId)
  if (listed) return listed
  try {
    const lead = await fetchFullLead(db, leadId)
    return lead?.deleted || lead?.isSystemHidden ? null : lead
  } catch (error) {
    return errorCode(error) === 'permission-denied' ? null : undefined
  }
}

/** The first client with such a form that is not stored yet. One that is, though its page has not heard of it, goes. */
async function firstLeft(
  root: Root,
  kind: 'sale' | 'meeting',
  isStored: (lead: LoadedLead, form: FormName) => boolean,
): Promise<LoadedLead | undefined> {
  const { uid } = root.user
  for (const form of keptForms(uid)) {
    const [ofKind, leadId] = form.split(':')
    if (ofKind !== kind) continue
    const lead = await findClient(root, leadId)
    if (lead && !isStored(lead, form)) return lead
    if (lead !== undefined) keepForm(uid, form, null)
  }
}

/** As `firstLeft`, of the calendar's own window. */
async function firstEntryLeft(root: Root): Promise<QuickCalendarForm | undefined> {
  const { uid } = root.user
  for (const name of keptForms(uid)) {
    const { opened, form } = keptForm<KeptEntry>(uid, name)
    if (!name.startsWith('entry:') || !opened || !form) continue
    const lead = form.leadId ? await findClient(root, form.leadId) : null
    if (lead === undefined) continue
    const items = form.leadId ? lead?.meetings : root.globalEvents
    if (items && !isSettled(form, items)) return opened
    keepForm(uid, name, null)
  }
}

/** Finishes what was begun on this device before the page was loaded anew, or before the connection was lost. */
export default function BeganEarlier({ root }: BinderProps) {
  const { user, isOnline, areAllLeadsHere, areEntriesHere, expandedLeadId } = root
  const { showCallPrompt, callLeadInProgress, callPromptMode } = root

  const actions = useActions(root, { openSale, planMeeting, readLateNote })

  const askForResult = useEffectEvent(() => {
    const call = startedCall(user.uid)
    const lead = call && root.leads.find(({ id }) => id === call.leadId)
    if (!lead || root.isCallResultModalOpen) return
    root.setCallResultLead(root.maskLead(lead))
    root.setCalledAboutMeeting(call.meetingId)
    root.setIsCallResultModalOpen(true)
  })
  const openWindowAgain = useEffectEvent(() => {
    const kept = keptWindow(user.uid)
    const lead = kept && root.leads.find(({ id }) => id === kept.leadId)
    if (!lead || showCallPrompt) return
    root.setCallLeadInProgress(root.maskLead(lead))
    root.setCallPromptMode(kept.window)
    root.setShowCallPrompt(true)
  })
  const openSaleAgain = useEffectEvent(async () => {
    const lead = await firstLeft(root, 'sale', (lead, name) => {
      const { form, openedAt } = keptForm<KeptSale>(user.uid, name)
      return !!form && !!openedAt && isSaleStored(lead, saleDetailsOf(form), openedAt)
    })
    if (lead) void actions.openSale(root.maskLead(lead))
  })
  const openMeetingAgain = useEffectEvent(async () => {
    const lead = await firstLeft(root, 'meeting', ({ meetings }, form) => {
      const { date, time, topic, notes } = keptForm<KeptMeeting>(user.uid, form).form ?? {}
      const isPlanned = (one: LeadMeeting) =>
        one.date === date && one.time === time && one.topic === topic && one.notes === notes
      return meetings.some(isPlanned)
    })
    if (lead) actions.planMeeting(lead.id)
  })
  const openEntryAgain = useEffectEvent(async () => {
    const opened = !root.isQuickCalendarModalOpen && (await firstEntryLeft(root))
    if (!opened) return
    root.setQuickCalendarData(opened)
    root.setIsQuickCalendarModalOpen(true)
  })
  const openOutcomeAgain = useEffectEvent(() => {
    const { request } = keptForm<KeptOutcome>(user.uid, 'outcome')
    const lead = root.leads.find(({ id }) => id === request?.leadId)
    // It was stored, though its page has not heard of it.
    if (lead?.meetings.some(({ id, completed }) => id === request?.meetingId && completed)) {
      keepForm(user.uid, 'outcome', null)
    } else if (request) root.setOutcomeModal(request)
  })
  const readOn = useEffectEvent(async () => {
    for (const note of await takeLeftUnread(user.uid)) void actions.readLateNote(note)
  })
  // Once: a further adviser's clients come later, and what is half filled in by then is in use, here or on another page.
  const isOpened = useRef(false)
  useEffect(() => {
    if (!areAllLeadsHere || isOpened.current) return
    isOpened.current = true
    askForResult()
    openWindowAgain()
    void openSaleAgain()
    void openMeetingAgain()
    openOutcomeAgain()
    void readOn().catch(console.warn)
  }, [areAllLeadsHere])
  const isEntryOpened = useRef(false)
  useEffect(() => {
    if (!areAllLeadsHere || !areEntriesHere || isEntryOpened.current) return
    isEntryOpened.current = true
    void openEntryAgain()
  }, [areAllLeadsHere, areEntriesHere])

  // An open card or window keeps its own draft, and writes its own recordings out into it.
  const settleKept = useEffectEvent(async () => {
    const card = expandedLeadId && noteSubject(user.uid, expandedLeadId)
    const window = showCallPrompt && callLeadInProgress && noteSubject(user.uid, callLeadInProgress.id, callPromptMode)
    const open = [card, window].filter((subject) => typeof subject === 'string')
    const nameOf = (leadId: string) => nameOfClient(root, leadId)
    await giveBackOrphans(user.uid, open, nameOf)
    await sendKeptNotes(user, open, nameOf, actions.readLateNote)
  })
  useEffect(() => {
    if (!isOnline || !areAllLeadsHere) return
    const settle = () => void settleKept().catch(console.warn)
    settle()
    // A busy or unwilling server is asked again.
    const timer = setInterval(settle, askAgainMs)
    const stopHearing = hearLeftRecordings(settle)
    return () => {
      clearInterval(timer)
      stopHearing()
    }
  }, [isOnline, areAllLeadsHere, showCallPrompt, expandedLeadId])

  return null
}
