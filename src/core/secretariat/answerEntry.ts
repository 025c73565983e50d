import { makeHistoryEntry } from '../leads/leadHistory'
import type { HistoryEntry } from '../records/lead'
import type { RequestDecision, SecretariatRequest } from '../records/secretariat'

const decisionLabels: Record<RequestDecision, string> = {
  approved: '✅ ZGODA',
  acknowledged: '👁 PRZYJĘTO DO WIADOMOŚCI',
  rejected: '⛔ ODMOWA',
}

/** What the client's history keeps of an answer from which nothing else follows. Under the request's id, so only once. */
export function answerEntry(
  id: string,
  { assistantName, assistantEmail, question, answer }: SecretariatRequest,
  decision: RequestDecision,
  actorEmail: string,
): HistoryEntry {
  const text = `${decisionLabels[decision]} (${actorEmail}) — sprawa od ${assistantName || assistantEmail}: „${question}"`
  return { ...makeHistoryEntry('system', answer ? `${text}\nOdpowiedź: ${answer}` : text, actorEmail), id }
}
