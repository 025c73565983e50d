// The last analyses made on this device. They tell of clients and their illnesses, and go when the person signs out.
import { readStoredJson, removeStored, writeStored } from '@/platform/deviceStore'
import type { AnswerFields } from './askAnalyzerAi'
import type { AnalysisMode, ProductBase } from './runOwuAnalysis'

export interface AnalyzerHistoryEntry {
  id: number
  companyA: string
  productIdA: string
  companyB: string
  productIdB: string
  question: string
  mode: AnalysisMode
  category?: ProductBase
  /** As the model said it. */
  analysis: AnswerFields
}

const storageKey = 'kelvo_history_v2'
const mostEntries = 10

export function readHistory(): AnalyzerHistoryEntry[] {
  return readStoredJson<AnalyzerHistoryEntry[]>(storageKey, []).filter((entry) => entry?.analysis)
}

export function addToHistory(entry: AnalyzerHistoryEntry): AnalyzerHistoryEntry[] {
  const history = [entry, ...readHistory()].slice(0, mostEntries)
  writeStored(storageKey, JSON.stringify(history))
  return history
}

export function forgetHistory(): void {
  removeStored(storageKey)
}
