// A model keeps to the format it was asked for most of the time. These read one value each and trust nothing.
import { parseAiJson } from '@/core/ai/aiText'
import { isIsoDay } from '@/core/time/days'
import { minutesToTime, parsujGodzine } from '@/core/time/timeOfDay'

export type Fields = Record<string, unknown>

export function fieldsOf(value: unknown): Fields {
  return value && typeof value === 'object' ? (value as Fields) : {}
}

/** The record in an answer. Models give an empty one when they have made out nothing: that is no answer. */
export function readRecord(answer: string): Fields {
  const fields = fieldsOf(parseAiJson(answer))
  if (Object.keys(fields).length === 0) throw new SyntaxError('no record in the answer')
  return fields
}

export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : []
}

export function textOf(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''
}

/** `YYYY-MM-DD` or empty. */
export function dayOf(value: unknown): string {
  return isIsoDay(value) ? value : ''
}

/** `HH:MM` or empty. */
export function timeOf(value: unknown): string {
  const minutes = parsujGodzine(textOf(value))
  return minutes === null ? '' : minutesToTime(minutes)
}

export function minutesOf(value: unknown): number | null {
  const minutes = Number.parseFloat(textOf(value))
  return Number.isFinite(minutes) ? Math.max(0, Math.round(minutes)) : null
}
