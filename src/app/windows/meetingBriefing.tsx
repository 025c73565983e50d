import type { CalendarItem } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'
import { fetchFullLead } from '@/leads/leadData'
import { db } from '@/platform/database'
import { briefingKey } from '@/voice/advice/keptAdvice'
import { useAdvice } from '@/voice/advice/useAdvice'
import { generateMeetingBriefing } from '@/voice/advice/generateMeetingBriefing'
import { MeetingBriefingModal } from '@/voice/advice/MeetingBriefingModal'
import type { BinderProps } from '../root'

export default function MeetingBriefing({ root }: BinderProps) {
  const opened = root.meetingBriefingModal
  return opened && <Briefing key={briefingKey(opened.lead.id, opened.meeting.id)} root={root} {...opened} />
}

function Briefing({ root, meeting, lead }: BinderProps & { meeting: CalendarItem; lead: LoadedLead }) {
  const { maskLead, isBriefingExpanded, setIsBriefingExpanded, setMeetingBriefingModal } = root
  const { advice, regenerate } = useAdvice(briefingKey(lead.id, meeting.id), async () => {
    const fullLead = await fetchFullLead(db, lead.id)
    // The trainer reads no more than the person who asks may see.
    return generateMeetingBriefing(fullLead ? maskLead(fullLead) : lead, meeting)
  })

  return (
    <MeetingBriefingModal
      meeting={meeting}
      lead={lead}
      advice={advice}
      isExpanded={isBriefingExpanded}
      onExpand={setIsBriefingExpanded}
      onRegenerate={regenerate}
      onClose={() => setMeetingBriefingModal(null)}
    />
  )
}
