import { useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { OfficeGoal } from '@/core/records/office'
import { db } from '@/platform/database'
import { measureGoalProgress } from '@/secretariat/officeGoals'
import { useLatest } from '@/ui/useLive'

type Work = Parameters<typeof measureGoalProgress>[2]

/** How far each goal has got, by its id. One that can't be measured is missing. */
export function useGoalProgress(goals: readonly Stored<OfficeGoal>[], { leads, tasks, documents }: Work) {
  const latest = useLatest()
  const [progress, setProgress] = useState<ReadonlyMap<string, number>>(new Map())

  useEffect(() => {
    const measured = goals.map(async (goal) => {
      try {
        return [[goal.id, await measureGoalProgress(db, goal, { leads, tasks, documents })] as const]
      } catch (error) {
        console.error('[Plan pracy]', error)
        return []
      }
    })
    void latest(Promise.all(measured)).then((pairs) => setProgress(new Map(pairs.flat())))
  }, [goals, leads, tasks, documents, latest])

  return progress
}
