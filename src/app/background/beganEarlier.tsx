import { useEffect, useEffectEvent, useRef } from 'react'
import { startedCall } from '@/leads/contact/startedCall'
import { giveBackOrphans, keptWindow, noteSubject, sendKeptNotes } from '@/leads/keptNotes'
import { takeLeftUnread } from '@/leads/unreadNotes'
import { hearLeftRecordings } from '@/platform/keptRecordings'
import { readLateNote } from '../handlers/captureHandlers'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

const askAgainMs = 3 * 60_000

/** Finishes what was begun on this device before the page was loaded anew, or before the connection was lost. */
export default function BeganEarlier({ root }: BinderProps) {
  const { user, isOnline, areAllLeadsHere, expandedLeadId } = root
  const { showCallPrompt, callLeadInProgress, callPromptMode } = root

  const actions = useActions(root, { readLateNote })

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
    void readOn().catch(console.warn)
  }, [areAllLeadsHere])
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
