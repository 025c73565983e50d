import type { Lead } from '@/core/records/lead'
import { hasAi } from '@/core/settings'
import { fetchFullLeads } from '@/leads/leadData'
import { NOT_CONFIGURED, refusalNotice } from '@/platform/aiRefusal'
import { db } from '@/platform/database'
import type { Advice } from './askTrainer'
import { type CoachData, generateDailyCoach } from './generateDailyCoach'
import { leadsInPrompt } from '../prompts/dailyCoachPrompt'
import { summarizePortfolio } from './summarizePortfolio'

/** The list knows only each lead's last entry. That picks the few leads whose whole history is worth reading. */
export async function loadDailyCoach(ownLeads: readonly Lead[]): Promise<Advice<CoachData>> {
  if (!hasAi) return { answer: null, notice: refusalNotice({ status: NOT_CONFIGURED, answer: {} }) }
  const lightLeads = ownLeads.map((lead) => ({
    ...lead,
    history: lead.lastHistoryEntry ? [lead.lastHistoryEntry] : [],
  }))
  const ids = leadsInPrompt(summarizePortfolio(lightLeads)).map(({ id }) => id)
  const fullLeads = await fetchFullLeads(db, ids).catch((error: unknown) => {
    console.warn('[App] pominięty błąd:', error)
    return []
  })
  const fullById = new Map<string, Lead>(fullLeads.map((lead) => [lead.id, lead]))
  return generateDailyCoach(summarizePortfolio(lightLeads.map((lead) => fullById.get(lead.id) ?? lead)))
}
