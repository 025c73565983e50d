import { czyRolaMenadzera, isRealOfficeId } from './roles'
import type { CelSprzedazy } from '../records/goal'
import type { UserProfile } from '../records/user'
import { kluczMiesiaca } from '../time/periods'

/** In an office, a goal that somebody else has set for a person is his to read, unless he leads that office. */
export function isGoalGiven(
  { orgId, skladka, ustawil }: Pick<CelSprzedazy, 'orgId' | 'skladka' | 'ustawil'>,
  me: { uid: string; orgId?: string; role?: string; strukturaId?: string | null },
): boolean {
  const leadsOffice = czyRolaMenadzera(me) || !!me.strukturaId
  return isRealOfficeId(orgId) && orgId === me.orgId && skladka > 0 && ustawil !== me.uid && !leadsOffice
}

/**
 * Whoever is switched off gets no goals, and keeps those up to the month in which he left: what he sold in it counts too,
 * so the office's percentage neither jumps when somebody leaves nor changes when the month is over.
 */
export function hasGoalIn(
  miesiac: string,
  { isBlocked, blockedAt }: Pick<UserProfile, 'isBlocked' | 'blockedAt'>,
  thisMonth = kluczMiesiaca(),
): boolean {
  return !isBlocked || (blockedAt ? miesiac <= kluczMiesiaca(Date.parse(blockedAt)) : miesiac < thisMonth)
}

export type GoalsByUid = Readonly<Record<string, number | undefined>>

/**
 * Those of a month's goals that count in an office with these people. Who is no longer among them keeps his there, in
 * nobody's row, as he does with his sales; of later months he has none (`jobs/goalsOfLeaver`).
 */
export function countedGoals(
  cele: GoalsByUid,
  miesiac: string,
  people: readonly (Pick<UserProfile, 'isBlocked' | 'blockedAt'> & { id: string })[],
  thisMonth?: string,
): GoalsByUid {
  const known = new Map(people.map((person) => [person.id, person]))
  return Object.fromEntries(Object.entries(cele).filter(([uid]) => hasGoalIn(miesiac, known.get(uid) ?? {}, thisMonth)))
}

export function sumOfGoals(cele: GoalsByUid): number {
  return Object.values(cele).reduce<number>((sum, goal) => sum + (goal ?? 0), 0)
}
