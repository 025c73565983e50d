// When a tester is asked for an opinion, and what is kept of the answer.
import { msPerDay } from '@/core/time/days'
import { dataPath, testerFeedbackCollection } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { db, setDocument } from '@/platform/database'
import { readStored, readStoredJson, writeStored } from '@/platform/deviceStore'

const surveyFromDay = 10
const offerFromDay = 12
const testerSurveyMaxDismissals = 2
const surveyKey = 'kelvo_tester_survey_dismissed'
const offerKey = 'kelvo_tester_offer_dismissed_day'

export function dayOfTest(user: Pick<SessionUser, 'testerProgramJoinedAt' | 'createdAt'>, now = Date.now()): number {
  return Math.floor((now - Date.parse(user.testerProgramJoinedAt || user.createdAt || '')) / msPerDay) || 0
}

function readTesterSurveyDismissals() {
  return { count: 0, at: 0, ...readStoredJson<{ count?: number; at?: number }>(surveyKey, {}) }
}

export function isSurveyDue(day: number, now = Date.now()): boolean {
  const { count, at } = readTesterSurveyDismissals()
  return day >= surveyFromDay && count < testerSurveyMaxDismissals && now - at >= msPerDay
}

export function dismissSurvey(now = Date.now()): void {
  writeStored(surveyKey, JSON.stringify({ count: readTesterSurveyDismissals().count + 1, at: now }))
}

export function isOfferDue(day: number): boolean {
  return day >= offerFromDay && readStored(offerKey) !== String(day)
}

export function dismissOffer(day: number): void {
  writeStored(offerKey, String(day))
}

export interface SurveyAnswers {
  rating: number | null
  bestFeature: string
  missing: string
  recommend: string
  quoteConsent: boolean
}

export const noAnswers: SurveyAnswers = {
  rating: null,
  bestFeature: '',
  missing: '',
  recommend: '',
  quoteConsent: false,
}

/** A second answer replaces the first. */
export function sendTesterFeedback(user: SessionUser, answers: SurveyAnswers, testDay: number): Promise<void> {
  return setDocument(db, dataPath(testerFeedbackCollection, user.uid), {
    uid: user.uid,
    name: user.name ?? '',
    email: user.email,
    orgId: user.orgId ?? '',
    companyName: user.companyName ?? '',
    rating: answers.rating,
    bestFeature: answers.bestFeature || null,
    missing: answers.missing.trim() || null,
    recommend: answers.recommend || null,
    quoteConsent: answers.quoteConsent,
    testDay,
    submittedAt: nowIso(),
  })
}
