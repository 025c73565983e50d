import { useEffect, useEffectEvent } from 'react'
import { startedCall } from '@/leads/contact/startedCall'
import { sendKeptNotes } from '@/leads/keptNotes'
import type { BinderProps } from '../root'

/** Finishes what was begun on this device before the page was loaded anew, or before the connection was lost. */
export default function BeganEarlier({ root }: BinderProps) {
  const { user, isOnline, leadsLoaded, expandedLeadId } = root

  const askForResult = useEffectEvent(() => {
    const call = startedCall(user.uid)
    const lead = call && root.leads.find(({ id }) => id === call.leadId)
    if (!lead || root.isCallResultModalOpen) return
    root.setCallResultLead(root.maskLead(lead))
    root.setCalledAboutMeeting(call.meetingId)
    root.setIsCallResultModalOpen(true)
  })
  useEffect(() => {
    if (leadsLoaded) askForResult()
  }, [leadsLoaded])

  // An open card writes its own recordings out, into the note that is being written there.
  const sendRecordings = useEffectEvent(() => sendKeptNotes(user, expandedLeadId))
  useEffect(() => {
    if (isOnline && leadsLoaded) void sendRecordings().catch(console.warn)
  }, [isOnline, leadsLoaded])

  return null
}
