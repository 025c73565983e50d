// What the client's record says of his claims, so that his card need not read them.
import { isClosed } from './claimKinds'
import type { SprawaSzkody } from '../records/claim'
import type { ClaimsSummary } from '../records/lead'
import { currentDeadline, isIsoDay } from '../time/days'

const latest = (days: string[]) => days.toSorted().at(-1) ?? ''

export function ostatniaWyplataSprawy({ wyplaty = [] }: Partial<Pick<SprawaSzkody, 'wyplaty'>>): string {
  return latest(wyplaty.map(({ data }) => data.slice(0, 10)).filter(isIsoDay))
}

export function skrotSzkod(claims: readonly SprawaSzkody[], today: string): ClaimsSummary {
  const kept = claims.filter(({ deleted }) => !deleted)
  const open = kept.filter((claim) => !isClosed(claim))
  const deadlines = open.flatMap(({ terminy }) => currentDeadline(terminy, today) ?? [])
  return {
    liczba: kept.length,
    otwarte: open.length,
    najblizszyTermin:
      currentDeadline(
        deadlines.toSorted((a, b) => (a.data < b.data ? -1 : 1)),
        today,
      )?.data ?? '',
    ostatniaWyplata: latest(kept.map(ostatniaWyplataSprawy)),
  }
}
