/*
 * Prepares the briefing for one calendar item: facts are worked out from the lead, the model is
 * asked to interpret them, and its reply is cut down to known texts and clean lists. Kind and
 * score are added from the app's own data.
 */
import type { Lead } from '@/core/records/lead'
import { type Advice, answerTexts, askTrainer } from './askTrainer'
import { listOf, textOf } from '../answerValues'
import { briefingFacts, type EventKind, eventKindOf } from './briefingFacts'
import { type BriefedMeeting, meetingBriefingPrompt } from '../prompts/meetingBriefingPrompt'

/**
 * Source of BriefingTextKey and the filter for the reply: a text under another key is dropped.
 */
const textKeys = [
  'trainer_assessment',
  'pattern_alert',
  'situation_summary',
  'call_goal',
  'key_question',
  'objection_ready',
  'last_minute_risk',
  'offer_focus',
  'follow_up_plan',
  'meeting_goal',
  'what_was_promised',
  'closing_move',
  'approach_hint',
  'cross_sell_hint',
  'red_flag',
] as const

export type BriefingTextKey = (typeof textKeys)[number]

export interface MeetingBriefing extends Partial<Record<BriefingTextKey, string>> {
  talking_points?: string[]
  signing_checklist?: string[]
  _eventType: EventKind
  _healthScore: number
}

/** What to know about a client before a call, a meeting, an offer or a signing. */
export function generateMeetingBriefing(lead: Lead, meeting: BriefedMeeting): Promise<Advice<MeetingBriefing>> {
  // Worked out once, so the score in the prompt and the one on screen are the same.
  const facts = briefingFacts(lead)
  return askTrainer({
    prompt: (knowledge) => meetingBriefingPrompt(lead, meeting, facts, knowledge),
    about: [lead],
    temperature: 0.25,
    logAs: '[KELVO AI] Błąd briefingu trenera:',
    read(fields) {
      const texts = answerTexts(fields, textKeys)
      // At least one text is required; lists alone do not make a briefing.
      if (Object.keys(texts).length === 0) return null
      return {
        ...texts,
        talking_points: linesOf(fields.talking_points),
        signing_checklist: linesOf(fields.signing_checklist),
        _eventType: eventKindOf(meeting.topic),
        _healthScore: facts.score,
      }
    },
  })
}

/**
 * Drops items that yield no text, so a section never shows an empty line.
 */
function linesOf(value: unknown): string[] {
  return listOf(value).map(textOf).filter(Boolean)
}
