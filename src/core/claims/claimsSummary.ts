// What the client's record says of his claims, so that his card need not read them.
import { openDeadlines } from './claimDeadlines'
import { isClosed } from './claimKinds'
import { findFirstNames } from '../people/firstNames'
import type { SprawaSzkody } from '../records/claim'
import { isGroupClient } from '../policies/policies'
import type { ClaimsSummary, LeadFields } from '../records/lead'
import { foldAccents } from '../texts/foldText'
import { isIsoDay } from '../time/days'

const latest = (days: string[]) => days.toSorted().at(-1) ?? ''

export function ostatniaWyplataSprawy({ wyplaty = [] }: Partial<Pick<SprawaSzkody, 'wyplaty'>>): string {
  return latest(wyplaty.map(({ data }) => data.slice(0, 10)).filter(isIsoDay))
}

type Client = Pick<LeadFields, 'name' | 'clientType'>

export function isOfClientsDeath({ rodzaj, poszkodowany }: SprawaSzkody, client: Client): boolean {
  if (rodzaj !== 'zgon' || poszkodowany?.klucz !== 'klient') return false
  // A widow may have taken over her late husband's card.
  const [died, known] = [poszkodowany.imie, client.name ?? ''].map((name) => findFirstNames(foldAccents(name)))
  // Of a company one of its people has died, unless it bears the owner's name.
  const isUntold = !isGroupClient(client) && (died.length === 0 || known.length === 0)
  return isUntold || died.some((name) => known.includes(name))
}

export function skrotSzkod(claims: readonly SprawaSzkody[], client: Client = {}): ClaimsSummary {
  const kept = claims.filter(({ deleted }) => !deleted)
  const open = kept.filter((claim) => !isClosed(claim))
  return {
    liczba: kept.length,
    otwarte: open.length,
    terminy: openDeadlines(open.flatMap(({ terminy = [] }) => terminy)),
    ostatniaWyplata: latest(kept.map(ostatniaWyplataSprawy)),
    ...(kept.some((claim) => isOfClientsDeath(claim, client)) && { zmarl: true }),
  }
}
