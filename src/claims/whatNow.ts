import { coTerazSprawy } from '@/core/claims/caseRecord'
import { translateKeyPair } from '@/core/texts/text'
import { warsawToday } from '@/core/time/today'
import type { Sprawa } from './caseServices'

/**
 * The one thing to do next. The stored advice is as old as the last change, and a deadline may have passed since; but of
 * a personal claim others than its agent get nothing from which it could be worked out anew.
 */
export function whatNow(claim: Sprawa, today = warsawToday()): string {
  const advice = claim.przewodnik ? coTerazSprawy(claim, today) : claim.coTeraz
  return translateKeyPair(advice, advice.zmienne)
}
