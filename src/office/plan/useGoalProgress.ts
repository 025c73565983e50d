import { useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { OfficeGoal } from '@/core/records/office'
import { db } from '@/platform/database'
import { measureGoalProgress } from '@/secretariat/officeGoals'
import { useLatest } from '@/ui/useLive'

type Work = Parameters<typeof measureGoalProgress>[2]

/** How far each goal has got, by its id. One that can't be measured is missing. They are counted anew when a task is closed. */
export function useGoalProgress(
  goals: readonly Stored<OfficeGoal>[],
  { viewer, leads, documents }: Work,
  tasks: unknown,
) {
  const latest = useLatest()
  const [progress, setProgress] = useState<ReadonlyMap<string, number | null>>(new Map())

  useEffect(() => {
    const measured = goals.map(async (goal) => {
      try {
        return [[goal.id, await measureGoalProgress(db, goal, { viewer, leads, documents })] as const]
      } catch (error) {
        console.error('[Plan pracy]', error)
        return []
      }
    })
    void latest(Promise.all(measured)).then((pairs) => setProgress(new Map(pairs.flat())))
  }, [goals, viewer, leads, tasks, documents, latest])

  return progress
}
