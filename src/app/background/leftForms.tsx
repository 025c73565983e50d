import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { sameValue } from '@/core/database/storedValues'
import { typedWords } from '@/core/merging/typedParts'
import { getSoldCategories } from '@/core/policies/policyCategories'
import type { LoadedLead } from '@/core/records/lead'
import { errorCode } from '@/core/texts/userError'
import { dzisIso } from '@/core/time/today'
import { emptyMeeting, emptyQuickCalendar, type QuickCalendarForm } from '@/leads/emptyForms'
import { fetchFullLead } from '@/leads/leadData'
import { formOf } from '@/leads/meetings/formOf'
import { isSettled } from '@/leads/meetings/saveMeeting'
import { handleResolveOverdue } from '@/leads/meetings/saveTaskResult'
import { missingInStored } from '@/leads/sale/saleChanges'
import { newSaleForm, saleDetailsOf } from '@/leads/sale/saleForm'
import { db } from '@/platform/database'
import {
  clientOf,
  type FormKind,
  type FormName,
  keepForm,
  type KeptDraft,
  keptDraft,
  keptForm,
  keptForms,
  kindOf,
  type WindowKind,
} from '@/platform/keptForms'
import { giveBack } from '@/ui/lostTexts'
import { planMeeting } from '../handlers/cardHandlers'
import { openSale } from '../handlers/leadChanges'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps, Root } from '../root'
import { matterOf } from './leftMatters'

const isRefused = (error: unknown) => errorCode(error) === 'permission-denied'

/** Also one who is in no list. Null when he is gone, undefined when nobody can tell. */
async function findClient({ leads }: Root, leadId: string): Promise<LoadedLead | null | undefined> {
  const listed = leads.find(({ id }) => id === leadId)
  if (listed) return listed
  try {
    const lead = await fetchFullLead(db, leadId)
    return lead?.deleted || lead?.isSystemHidden ? null : lead
  } catch (error) {
    return isRefused(error) ? null : undefined
  }
}

interface LeftForm {
  name: FormName
  /** Null for what concerns no client. */
  lead: LoadedLead | null
  /** Which of his appointments, or of the calendar's entries. */
  item: string
}

/** Opens its window again. "stored": its page has not heard that it was. "waits": it is found at its record. */
type Reopening = (() => unknown) | 'stored' | 'gone' | 'waits'

function itemsOf(root: Root, lead: LoadedLead | null) {
  if (!lead) return root.globalEvents
  const { id: leadId, name: leadName, meetings } = root.maskLead(lead)
  return (meetings ?? []).map((meeting) => ({ ...meeting, leadId, leadName }))
}

type Reopener = (root: Root, left: LeftForm) => Reopening

const reopenings: Partial<Record<FormKind, Reopener>> = {
  sale(root, { name, lead }) {
    if (!lead) return 'gone'
    const sold = getSoldCategories(root.adviserOf(lead).rowPreferences)
    const left = keptDraft(root.user.uid, name, (_, begunAt) => newSaleForm(sold, dzisIso(begunAt)))
    const isStored = !left || missingInStored(lead, saleDetailsOf(left.values), left.begunAt, true) === ''
    // One that is stored in other words may have been another child's. Its window says what stands there.
    return isStored ? 'stored' : () => openSale(root, root.maskLead(lead))
  },
  meeting(root, { name, lead }) {
    const { date, time, topic, notes } = keptDraft(root.user.uid, name, emptyMeeting)?.values ?? emptyMeeting
    if (!lead) return 'gone'
    const isPlanned = lead.meetings.some(
      (one) => one.date === date && one.time === time && one.topic === topic && one.notes === notes,
    )
    return isPlanned ? 'stored' : () => planMeeting(root, lead.id)
  },
  outcome(root, { lead, item }) {
    const [itemId, action] = item.split(' ') as [string, 'success' | 'delete']
    const task = itemsOf(root, lead).find(({ id }) => id === itemId)
    if (!task) return 'gone'
    return task.completed ? 'stored' : () => handleResolveOverdue(root, lead?.id, itemId, action)
  },
  entry(root, { name, lead, item }) {
    const { uid } = root.user
    const items = itemsOf(root, lead)
    if (item.startsWith('{')) {
      const begun = { ...emptyQuickCalendar, ...(JSON.parse(item) as Partial<QuickCalendarForm>) }
      const isPlanned = isSettled(keptDraft(uid, name, begun)?.values ?? begun, items)
      return isPlanned ? 'stored' : () => openQuickCalendar(root, begun)
    }
    const planned = items.find(({ id }) => id === item)
    if (!planned) return 'gone'
    const form = formOf(planned)
    const left = keptDraft(uid, name, form)
    if (!sameValue(left?.values, form)) return () => openQuickCalendar(root, form)
    return left?.lost ? 'gone' : 'stored'
  },
} satisfies Record<WindowKind, Reopener>

function openQuickCalendar(root: Root, form: QuickCalendarForm) {
  root.setQuickCalendarData(form)
  root.setIsQuickCalendarModalOpen(true)
}

/** About a matter that a colleague has settled since: its row, with the form in it, is gone. */
async function giveBackIfSettled(uid: string, name: FormName): Promise<void> {
  // Without a connection it waits for the next page.
  const matter = await matterOf(name).catch((error: unknown) => (isRefused(error) ? null : undefined))
  if (matter === undefined || matter?.isOpen) return
  const { id, typed } = keptForm<KeptDraft>(uid, name)
  const words = typedWords(typed)
  if (!matter?.stored.some((own) => own && [id, words].includes(own))) giveBack(matter?.about ?? '', words)
  keepForm(uid, name, null)
}

/**
 * What a phone has broken off opens again with the next page: one window of each kind. What was written about a client who is
 * no longer there goes back to its author.
 */
export default function LeftForms({ root }: BinderProps) {
  const { areAllLeadsHere, areEntriesHere, arePeopleHere } = root
  // Not those that he begins before his clients are here.
  const [left] = useState(() => keptForms(root.user.uid))

  const reopeningOf = useEffectEvent((one: LeftForm) => reopenings[kindOf(one.name)]?.(root, one) ?? 'waits')
  const openLeft = useEffectEvent(async () => {
    const { uid } = root.user
    const opened = new Set<FormKind>()
    const stillKept = new Set(keptForms(uid))
    for (const name of left.filter((one) => stillKept.has(one))) {
      const kind = kindOf(name)
      await giveBackIfSettled(uid, name)
      const [leadId, item] = clientOf(name) ?? []
      if (opened.has(kind) || leadId === undefined || item === undefined) continue
      const lead = leadId === 'global' ? null : await findClient(root, leadId)
      if (lead === undefined) continue
      const next = lead || leadId === 'global' ? reopeningOf({ name, lead, item }) : 'gone'
      if (typeof next === 'function') {
        opened.add(kind)
        next()
      } else if (next !== 'waits') {
        const words = typedWords(keptForm<KeptDraft>(uid, name).typed)
        if (next === 'gone') giveBack(nameOfClient(root, leadId), words)
        keepForm(uid, name, null)
      }
    }
  })
  // Once: a further adviser's clients come later, and what is half filled in by then is in use, here or on another page.
  const hasOpened = useRef(false)
  useEffect(() => {
    if (!areAllLeadsHere || !areEntriesHere || !arePeopleHere || hasOpened.current) return
    hasOpened.current = true
    void openLeft()
  }, [areAllLeadsHere, areEntriesHere, arePeopleHere])

  return null
}
