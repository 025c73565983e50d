/*
 * Asks the model for a daily view of the whole portfolio and ties its advice to real clients. The
 * summary is used twice: it fills the prompt, and it later resolves the names in the reply to lead
 * ids, scores and days of silence. What comes back holds texts, ids and counts, so it can be
 * stored without any lead's record.
 */
import { isNameHeard, leadDisplayName } from '@/core/leads/leadNames'
import { translate } from '@/core/texts/text'
import { type Advice, answerTexts, askTrainer } from './askTrainer'
import { type Fields, fieldsOf, listOf } from '../answerValues'
import { dailyCoachPrompt, leadsInPrompt } from '../prompts/dailyCoachPrompt'
import type { PortfolioEntry, PortfolioSummary } from './summarizePortfolio'

/**
 * These lists set both the types and what is read from the reply; a field named in neither is
 * lost.
 */
const coachKeys = ['headline', 'assessment', 'pattern_warning', 'coach_tip'] as const
const insightKeys = ['lead_name', 'tag', 'why_today', 'what_happened', 'action'] as const

/**
 * The underscored fields come from the summary, not from the model.
 */
export interface LeadInsight extends Partial<Record<(typeof insightKeys)[number], string>> {
  _leadId: string
  _score: number
  _daysSilent: number
}

export type CoachAnalysis = ReturnType<typeof analysisOf>

/** The device keeps this for a day, so it holds counts and ids, and no lead's record. */
export interface CoachData extends Partial<Record<(typeof coachKeys)[number], string>> {
  lead_insights: LeadInsight[]
  _analysis: CoachAnalysis
}

export async function generateDailyCoach(summary: PortfolioSummary): Promise<Advice<CoachData>> {
  // An empty portfolio ends here with a notice, before any request is made.
  if (summary.total === 0) return { answer: null, notice: translate('dailyCoach.noLeads') }
  return askTrainer({
    prompt: (knowledge) => dailyCoachPrompt(summary, knowledge, translate('dashboard.currency')),
    about: leadsInPrompt(summary),
    temperature: 0.35,
    logAs: '[KELVO AI] Błąd Portfolio Coach:',
    read: (fields) => readCoach(fields, summary),
  })
}

function readCoach(fields: Fields, summary: PortfolioSummary): CoachData | null {
  const texts = answerTexts(fields, coachKeys)
  // `place` counts the items as the model sent them, so a dropped item does not shift the ones
  // after it.
  const insights = listOf(fields.lead_insights).flatMap(
    (item, place) => readInsight(fieldsOf(item), place, summary) ?? [],
  )
  // Null makes the attempt count as failed, so an empty reply is never taken for an analysis.
  if (Object.keys(texts).length + insights.length === 0) return null
  return { ...texts, lead_insights: insights, _analysis: analysisOf(summary) }
}

/** Null for somebody who is none of the clients. */
function readInsight(fields: Fields, place: number, summary: PortfolioSummary): LeadInsight | null {
  const texts = answerTexts(fields, insightKeys)
  const { priorities, hotNoStep, stuck } = summary
  // A slice, because past the end it gives an empty list, and the lookup below then finds nobody.
  const inPlace = priorities.slice(place, place + 1)
  // The priority at the item's own place is tried first, so of two clients with the same name the
  // one in step with the reply wins. Clients outside the priorities can match by name, never by
  // position.
  const isNamed = ({ lead }: PortfolioEntry) => isNameHeard(leadDisplayName(lead), texts.lead_name ?? '')
  // A model that skips or reorders clients must not pin its advice on somebody else's card.
  const [priority] = texts.lead_name ? [...inPlace, ...priorities, ...hotNoStep, ...stuck].filter(isNamed) : inPlace
  if (!priority) return null
  return { ...texts, _leadId: priority.lead.id, _score: priority.score, _daysSilent: priority.daysSinceLast }
}

/**
 * Lists shrink to their lengths here, which is what keeps lead records out of the stored analysis.
 */
function analysisOf({ total, hotCount, warmCount, signedLastWeek, ...lists }: PortfolioSummary) {
  return {
    total,
    hotCount,
    warmCount,
    signedLastWeek,
    hotNoStep: lists.hotNoStep.length,
    noContact: lists.noContact.length,
    stuck: lists.stuck.length,
    untouched: lists.untouched.length,
  }
}
