// How the adviser finds something in what has passed through his office.
import { searched, searchTest } from '@/ui/nameSearch'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { nowIso } from '@/core/time/today'
import { formatDelay } from '@/secretariat/requests'
import { answerDelays } from '../answerDelays'

export interface MatterFilter {
  search: string
  onlyOpen: boolean
}

interface Matter {
  status: string
  createdAt: string
}

/** The open ones first, and the newest of each. */
export function foundMatters<Found extends Matter>(
  matters: readonly Found[],
  { search, onlyOpen }: MatterFilter,
  textsOf: (matter: Found) => readonly (string | null | undefined)[],
): Found[] {
  const isFound = searchTest(search)
  const isClosed = ({ status }: Found) => Number(status !== 'open')
  return matters
    .filter((matter) => !onlyOpen || matter.status === 'open')
    .filter((matter) => isFound(searched(textsOf(matter))))
    .toSorted((a, b) => isClosed(a) - isClosed(b) || (a.createdAt > b.createdAt ? -1 : 1))
}

/** How long the secretariat waits for an answer, on average. */
export function averageDelay(requests: readonly SecretariatRequest[]): string {
  const delays = answerDelays(requests)
  if (delays.length === 0) return '—'
  const mean = delays.reduce((sum, delay) => sum + delay, 0) / delays.length
  return formatDelay(nowIso(0), nowIso(mean)) || '—'
}
