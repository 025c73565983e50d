import { leadDisplayName } from '@/core/leads/leadNames'
import { parseLooseNumber } from '@/core/readAmounts'
import { translate } from '@/core/text'
import { type Advice, answerTexts, askTrainer } from './askTrainer'
import { type Fields, fieldsOf, listOf } from '../answerValues'
import { dailyCoachPrompt, leadsInPrompt } from '../prompts/dailyCoachPrompt'
import type { PortfolioSummary } from './summarizePortfolio'

const coachKeys = ['headline', 'assessment', 'pattern_warning', 'coach_tip'] as const
const insightKeys = ['lead_name', 'tag', 'why_today', 'what_happened', 'action'] as const

export interface LeadInsight extends Partial<Record<(typeof insightKeys)[number], string>> {
  /** Missing where the model spoke of more clients than it was given. */
  _leadId?: string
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
  const insights = listOf(fields.lead_insights).map((item, place) => readInsight(fieldsOf(item), place, summary))
  if (Object.keys(texts).length + insights.length === 0) return null
  return { ...texts, lead_insights: insights, _analysis: analysisOf(summary) }
}

function readInsight(fields: Fields, place: number, summary: PortfolioSummary): LeadInsight {
  const texts = answerTexts(fields, insightKeys)
  // A model that skips or reorders clients must not pin its advice on somebody else's card.
  const inPlace = summary.priorities.at(place)
  const isNamed = (entry = inPlace) => !!texts.lead_name && leadDisplayName(entry?.lead) === texts.lead_name
  const priority = isNamed() ? inPlace : (summary.priorities.find(isNamed) ?? inPlace)
  return {
    ...texts,
    _leadId: priority?.lead.id,
    _score: priority?.score ?? parseLooseNumber(fields.score) ?? 5,
    _daysSilent: priority?.daysSinceLast ?? parseLooseNumber(fields.days_silent) ?? 0,
  }
}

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
