import { useEffect, useEffectEvent } from 'react'
import { startedCall } from '@/leads/contact/startedCall'
import { giveBackOrphans, keptWindow, noteSubject, sendKeptNotes } from '@/leads/keptNotes'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps } from '../root'

/** Finishes what was begun on this device before the page was loaded anew, or before the connection was lost. */
export default function BeganEarlier({ root }: BinderProps) {
  const { user, isOnline, leadsLoaded, expandedLeadId, showCallPrompt, callLeadInProgress, callPromptMode } = root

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
  useEffect(() => {
    if (!leadsLoaded) return
    askForResult()
    openWindowAgain()
  }, [leadsLoaded])

  // An open card or window keeps its own draft, and writes its own recordings out into it.
  const settleKept = useEffectEvent(async () => {
    const card = expandedLeadId && noteSubject(user.uid, expandedLeadId)
    const window = showCallPrompt && callLeadInProgress && noteSubject(user.uid, callLeadInProgress.id, callPromptMode)
    const open = [card, window].filter((subject) => typeof subject === 'string')
    const nameOf = (leadId: string) => nameOfClient(root, leadId)
    await giveBackOrphans(user.uid, open, nameOf)
    await sendKeptNotes(user, open, nameOf)
  })
  useEffect(() => {
    if (isOnline && leadsLoaded) void settleKept().catch(console.warn)
  }, [isOnline, leadsLoaded, showCallPrompt, expandedLeadId])

  return null
}
