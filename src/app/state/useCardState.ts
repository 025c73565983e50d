import { useValues } from './useValues'

/** What cards remember while the page lives, by lead id. */
export function useCardState() {
  return useValues({
    /** The chosen tab of the history. */
    timelineModes: {} as Record<string, string>,
    collapsedSummaries: {} as Record<string, boolean>,
    /** The leads whose analysis is being made. */
    analysedLeadIds: [] as string[],
    /** The one lead whose list of facts, of opportunities, of upcoming opportunities is open. */
    lifeProfileOpenFor: null as string | null,
    lifeOppsOpenFor: null as string | null,
    lifeUpcomingOpenFor: null as string | null,
    nearbyRadiusKm: 20,
    /** Leads that have just been asked for a review. */
    ukryteIds: {} as Record<string, boolean>,
  })
}
