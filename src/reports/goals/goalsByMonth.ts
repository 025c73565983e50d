import type { CelSprzedazy } from '@/core/records/goal'

export interface MonthGoals {
  /** By the agent's uid. */
  agenci: Record<string, number>
  /** Whose goal nobody else has set or approved yet: by uid. */
  wlasne: string[]
  biuro: number | null
}

type Goal = Pick<CelSprzedazy, 'typ' | 'agentUid' | 'miesiac' | 'skladka' | 'ustawil'>

/** Premium goals by month (YYYY-MM). Of two goals for the same target the later in the list stays. */
export function grupujCeleWgMiesiaca(goals?: readonly Goal[] | null): Record<string, MonthGoals | undefined> {
  const months = new Map<string, MonthGoals>()
  for (const goal of goals ?? []) {
    const month = months.get(goal.miesiac) ?? { agenci: {}, wlasne: [], biuro: null }
    if (goal.typ === 'biuro') month.biuro = goal.skladka
    else if (goal.agentUid) {
      month.agenci[goal.agentUid] = goal.skladka
      if (goal.ustawil === goal.agentUid) month.wlasne.push(goal.agentUid)
    }
    months.set(goal.miesiac, month)
  }
  return Object.fromEntries(months)
}
