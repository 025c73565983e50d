import type { SecretariatRequest } from '@/core/records/secretariat'

/** How long each answered request has waited, in ms. One with an unreadable date counts for nothing. */
export function answerDelays(requests: readonly SecretariatRequest[]): number[] {
  return requests
    .filter(({ status }) => status !== 'withdrawn')
    .map(({ createdAt, decidedAt }) => Date.parse(decidedAt ?? '') - Date.parse(createdAt))
    .filter(Number.isFinite)
}
