import type { Tone } from '@/ui/tones'

const textFields = [
  'temperature',
  'urgency',
  'next_move',
  'opener',
  'avoid',
  'behavior',
  'psychology',
  'obstacle',
  'draft_sms',
] as const

export type Analysis = Record<(typeof textFields)[number], string> & { score: number; cross_sell: string[] }

/** Null for the plain text of older records. A model wrote it, so no field is trusted to have its type. */
export function readAnalysis(stored: string | undefined): Analysis | null {
  const record = parseRecord(stored?.trim() ?? '')
  if (!record) return null
  const texts = Object.fromEntries(textFields.map((field) => [field, asText(record[field])]))
  const ideas = [record.cross_sell].flat().map(asText).filter(Boolean)
  return { ...texts, score: Number(record.score) || 0, cross_sell: ideas } as Analysis
}

function parseRecord(text: string): Record<string, unknown> | null {
  try {
    return text.startsWith('{') ? JSON.parse(text) : null
  } catch {
    return null
  }
}

function asText(value: unknown): string {
  if (Array.isArray(value)) return value.map(asText).join(', ')
  return typeof value === 'string' ? value : ''
}

export function scoreTone(score: number): Tone {
  return score >= 8 ? 'success' : score >= 5 ? 'warning' : 'neutral'
}

export function temperatureTone(temperature: string): Tone {
  if (/Gorący|Hot/.test(temperature)) return 'danger'
  return /Zimny|Cold/.test(temperature) ? 'info' : 'warning'
}
