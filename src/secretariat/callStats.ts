import { callEventsCollection } from '@/core/paths'
import type { CallEvent } from '@/core/records/lead'
import { warsawToday } from '@/core/time/today'
import { type Database, readList, where } from '@/platform/database'

export interface DayCallStats {
  total: number
  answered: number
  noAnswer: number
  callBack: number
  rows: CallEvent[]
}

export async function getTodayCallStats(db: Database, performerEmail: string): Promise<DayCallStats> {
  const rows = await readList<CallEvent>(
    db,
    [callEventsCollection],
    [where('performedBy', '==', performerEmail), where('day', '==', warsawToday())],
  )
  const count = (result: CallEvent['wynik']) => rows.filter(({ wynik }) => wynik === result).length
  return {
    total: rows.length,
    answered: count('odebral'),
    noAnswer: count('nieodebral'),
    callBack: count('oddzwoni'),
    rows,
  }
}
