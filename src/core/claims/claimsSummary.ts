// What the client's record says of his claims, so that his card need not read them.
import { openDeadlines } from './claimDeadlines'
import { isClosed } from './claimKinds'
import type { SprawaSzkody } from '../records/claim'
import type { ClaimsSummary } from '../records/lead'
import { isIsoDay } from '../time/days'

const latest = (days: string[]) => days.toSorted().at(-1) ?? ''

export function ostatniaWyplataSprawy({ wyplaty = [] }: Partial<Pick<SprawaSzkody, 'wyplaty'>>): string {
  return latest(wyplaty.map(({ data }) => data.slice(0, 10)).filter(isIsoDay))
}

function isOfClientsDeath({ rodzaj, poszkodowany }: SprawaSzkody): boolean {
  return rodzaj === 'zgon' && poszkodowany?.klucz === 'klient'
}

export function skrotSzkod(claims: readonly SprawaSzkody[]): ClaimsSummary {
  const kept = claims.filter(({ deleted }) => !deleted)
  const open = kept.filter((claim) => !isClosed(claim))
  return {
    liczba: kept.length,
    otwarte: open.length,
    terminy: openDeadlines(open.flatMap(({ terminy = [] }) => terminy)),
    ostatniaWyplata: latest(kept.map(ostatniaWyplataSprawy)),
    ...(kept.some(isOfClientsDeath) && { zmarl: true }),
  }
}
