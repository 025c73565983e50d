// What the client's record says of his claims, so that his card need not read them.
import { openDeadlines } from './claimDeadlines'
import { isClosed } from './claimKinds'
import { findFirstNames } from '../people/firstNames'
import type { SprawaSzkody } from '../records/claim'
import type { ClaimsSummary } from '../records/lead'
import { foldAccents } from '../texts/foldText'
import { isIsoDay } from '../time/days'

const latest = (days: string[]) => days.toSorted().at(-1) ?? ''

export function ostatniaWyplataSprawy({ wyplaty = [] }: Partial<Pick<SprawaSzkody, 'wyplaty'>>): string {
  return latest(wyplaty.map(({ data }) => data.slice(0, 10)).filter(isIsoDay))
}

function isOfClientsDeath({ rodzaj, poszkodowany }: SprawaSzkody, clientName = ''): boolean {
  if (rodzaj !== 'zgon' || poszkodowany?.klucz !== 'klient') return false
  // A widow may have taken over her late husband's card.
  const [died, client] = [poszkodowany.imie, clientName].map((name) => findFirstNames(foldAccents(name)))
  return died.length === 0 || client.length === 0 || died.some((name) => client.includes(name))
}

export function skrotSzkod(claims: readonly SprawaSzkody[], clientName?: string): ClaimsSummary {
  const kept = claims.filter(({ deleted }) => !deleted)
  const open = kept.filter((claim) => !isClosed(claim))
  return {
    liczba: kept.length,
    otwarte: open.length,
    terminy: openDeadlines(open.flatMap(({ terminy = [] }) => terminy)),
    ostatniaWyplata: latest(kept.map(ostatniaWyplataSprawy)),
    ...(kept.some((claim) => isOfClientsDeath(claim, clientName)) && { zmarl: true }),
  }
}
