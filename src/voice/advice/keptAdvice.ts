// Briefings and coach answers cost a model's time, so the device keeps them. They speak of clients, so not for long.
import { msPerDay } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { readStored, readStoredJson, removeStored, storedKeys, writeStored } from '@/platform/deviceStore'

const briefingPrefix = 'kelvo_briefing_'
const coachPrefix = 'kelvo_coach_'
const coachShownPrefix = 'kelvo_coach_shown_'

/** Meetings of two clients can have the same id. */
export function briefingKey(leadId: string, meetingId: string): string {
  return `${briefingPrefix}${leadId}_${meetingId}`
}

export function coachKey(uid: string, now = Date.now()): string {
  return `${coachPrefix}${uid}_${dzisIso(now)}`
}

/** Null when there is none, when it is a day old and when it cannot be read. */
export function keptAnswer<Answer>(key: string, now = Date.now()): Answer | null {
  const { answer, timestamp = 0 } = readStoredJson<{ answer?: Answer; timestamp?: number }>(key, {})
  return answer && now - timestamp < msPerDay ? answer : null
}

export function keepAnswer(key: string, answer: object, now = Date.now()): void {
  pruneAdvice(now)
  writeStored(key, JSON.stringify({ answer, timestamp: now }))
}

const coachShownKey = (uid: string) => `${coachShownPrefix}${uid}_${dzisIso()}`

export function wasCoachShownToday(uid: string): boolean {
  return readStored(coachShownKey(uid)) !== null
}

export function markCoachShown(uid: string): void {
  writeStored(coachShownKey(uid), '1')
}

function answerKeys(): string[] {
  return [...storedKeys(briefingPrefix), ...storedKeys(coachPrefix)].filter((key) => !key.startsWith(coachShownPrefix))
}

export function pruneAdvice(now = Date.now()): void {
  const staleAnswers = answerKeys().filter((key) => !keptAnswer(key, now))
  const pastMarks = storedKeys(coachShownPrefix).filter((key) => !key.endsWith(dzisIso(now)))
  for (const key of [...staleAnswers, ...pastMarks]) removeStored(key)
}

/** The day's mark stays: signing in again does not bring the coach back. */
export function forgetAllAdvice(): void {
  for (const key of answerKeys()) removeStored(key)
}
