import type { FragmentOwu, KotwicaOwu } from '@/core/records/terms'
import { detectQuestionIntent, isNumber, type QuestionIntent } from './questionWords'

/** By sort of chunk: the points when the question is about it, and otherwise. */
const anchorPoints: Partial<Record<KotwicaOwu, readonly [(asked: QuestionIntent) => boolean, number, number]>> = {
  definitions: [({ cancer }) => cancer, 18, 8],
  exclusions: [({ exclusions, suicide }) => exclusions || suicide, 22, 10],
  waiting_period: [({ waiting, suicide }) => waiting || suicide, 25, 6],
  table: [({ table }) => table, 35, 10],
  critical_illness: [({ cancer }) => cancer, 18, 6],
}

const catalogPoints: Partial<Record<KotwicaOwu, number>> = { critical_illness: 30, definitions: 20, benefits: 10 }

/** How well a passage fits the question; never below 0. */
export function scoreOwuChunk(chunk: Partial<FragmentOwu>, words: readonly string[], question: string): number {
  const asked = detectQuestionIntent(question)
  const { norm = '', anchors = [] } = chunk
  const hits = words.filter((word) => word.length >= 2 && (word.length > 2 || isNumber(word)) && norm.includes(word))

  let points = 0
  for (const word of hits) points += 6 + Math.min(10, Math.floor(word.length / 2)) + (isNumber(word) ? 8 : 0)
  for (const anchor of anchors) {
    const [isAskedFor, wanted, otherwise] = anchorPoints[anchor] ?? [() => false, 0, 0]
    points += isAskedFor(asked) ? wanted : otherwise
    if (asked.catalog) points += catalogPoints[anchor] ?? 0
  }
  if (norm.includes('dziec')) {
    if (asked.child) points += 10
    else points -= asked.catalog ? 158 : 8
  }
  if (hits.length >= 2) points += 10
  if (hits.length >= 3) points += 16
  if (hits.length >= 5) points += 22
  return Math.max(0, points)
}
