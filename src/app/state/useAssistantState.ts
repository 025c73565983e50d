import type { CalendarItem } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'
import type { TrainerLeadContext } from '@/core/records/trainer'
import { useValues } from './useValues'

/** The AI's work and the video guide. */
export function useAssistantState() {
  return useValues({
    /** A voice command or a personal note. */
    isAiProcessing: false,
    /** The clients about whom the AI is reading a note, one entry for each note. */
    leadsBeingRead: [] as string[],

    /** The client of the next talk. */
    trenerAiContext: null as TrainerLeadContext | null,

    isDailyCoachOpen: false,
    meetingBriefingModal: null as { meeting: CalendarItem; lead: LoadedLead } | null,
    /** The next briefing opens as the last one was left. */
    isBriefingExpanded: false,

    isGuideOpen: false,
    isGuideMenuOpen: false,
    /** The unfolded part of the guide's menu, once the person has chosen. */
    guideMenuGroup: null as string | null,
    wasGuideOpened: false,
    guideStartIndex: 0,
    guideMode: 'full' as 'full' | 'single',
    guideAutoTriggered: false,
    /** What the guide is showing on its anchor lead. */
    guideDemo: { label: false, address: false, duplicate: false },
  })
}
