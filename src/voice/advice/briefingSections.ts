// The full analysis of a briefing, in the order in which it is read.
import {
  Ban,
  CircleHelp,
  ClipboardCheck,
  Compass,
  Handshake,
  List,
  MessageSquare,
  TrendingUp,
  UserRound,
} from 'lucide-react'
import type { Icon } from '@/ui/icon'
import type { Tone } from '@/ui/tones'
import type { EventKind } from './briefingFacts'
import type { BriefingTextKey, MeetingBriefing } from './generateMeetingBriefing'

/**
 * Ties one field of the answer to its look. The modal uses `field` as the React key, so a field
 * may appear once at most in the list for a kind.
 */
export interface SectionLook {
  field: BriefingTextKey | 'talking_points' | 'signing_checklist'
  titleKey: string
  icon: Icon
  tone: Tone
  form?: 'quote' | 'strong' | 'warning' | 'checklist'
}

/**
 * Shared by the promises of a meeting and the checklist of a signing, so both keep one title, icon
 * and tone. `as const` keeps the tone a literal that fits Tone.
 */
const promised = { titleKey: 'meetingBriefing.promised', icon: ClipboardCheck, tone: 'success' } as const
/**
 * Shared by a meeting's talking points and an offer's follow-up plan.
 */
const points = { titleKey: 'meetingBriefing.points', icon: List, tone: 'accent' } as const

const opening: SectionLook[] = [
  { field: 'situation_summary', titleKey: 'meetingBriefing.situation', icon: UserRound, tone: 'info' },
  { field: 'approach_hint', titleKey: 'meetingBriefing.approach', icon: Compass, tone: 'accent' },
]

/**
 * The middle part, between the opening and ending that all kinds share. A new EventKind needs its
 * list here before the code compiles.
 */
const byKind: Record<EventKind, SectionLook[]> = {
  phone: [
    { field: 'key_question', titleKey: 'meetingBriefing.question', icon: CircleHelp, tone: 'accent' },
    {
      field: 'objection_ready',
      titleKey: 'meetingBriefing.redflag',
      icon: MessageSquare,
      tone: 'neutral',
      form: 'quote',
    },
  ],
  meeting: [
    { field: 'what_was_promised', ...promised },
    { field: 'talking_points', ...points },
    { field: 'closing_move', titleKey: 'meetingBriefing.closing', icon: Handshake, tone: 'teal' },
  ],
  signing: [{ field: 'signing_checklist', ...promised, form: 'checklist' }],
  offer: [{ field: 'follow_up_plan', ...points, form: 'strong' }],
}

const ending: SectionLook[] = [
  { field: 'cross_sell_hint', titleKey: 'meetingBriefing.crosssell', icon: TrendingUp, tone: 'teal' },
  { field: 'red_flag', titleKey: 'meetingBriefing.redflag', icon: Ban, tone: 'danger', form: 'warning' },
]

/** Those of the event's kind that have something to say. */
export function briefingSections(briefing: MeetingBriefing) {
  // Content is a text or a list, and both have a length, so one filter drops missing texts and
  // empty lists alike.
  return [...opening, ...byKind[briefing._eventType], ...ending]
    .map((look) => ({ ...look, content: briefing[look.field] ?? '' }))
    .filter(({ content }) => content.length > 0)
}
