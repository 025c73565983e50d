import { callEventsCollection } from '@/core/database/paths'
import type { CallEvent } from '@/core/records/lead'
import { warsawToday } from '@/core/time/today'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

export interface DayCallStats {
  records: readonly CallEvent[]
  total: number
  answered: number
  noAnswer: number
}

/** What somebody has done on the phone today, up to the last call. */
export function useTodayCalls(performerEmail: string): DayCallStats {
  const calls = [where('performedBy', '==', performerEmail), where('day', '==', warsawToday())]
  const { records } = useList<CallEvent>([callEventsCollection], calls)
  const count = (result: CallEvent['wynik']) => records.filter(({ wynik }) => wynik === result).length
  return { records, total: records.length, answered: count('odebral'), noAnswer: count('nieodebral') }
}
