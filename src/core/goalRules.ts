import { czyRolaMenadzera, isRealOfficeId } from './people/roles'
import type { CelSprzedazy } from './records/goal'
import type { UserProfile } from './records/user'
import { kluczMiesiaca } from './time/periods'

/** In an office, a goal that somebody else has set for a person is his to read, unless he leads that office. */
export function isGoalGiven(
  { orgId, skladka, ustawil }: Pick<CelSprzedazy, 'orgId' | 'skladka' | 'ustawil'>,
  me: { uid: string; orgId?: string; role?: string; strukturaId?: string | null },
): boolean {
  const leadsOffice = czyRolaMenadzera(me) || !!me.strukturaId
  return isRealOfficeId(orgId) && orgId === me.orgId && skladka > 0 && ustawil !== me.uid && !leadsOffice
}

/** Whoever is switched off keeps the goals of past months and gets no other. */
export function mayHaveGoal(
  person: Pick<UserProfile, 'isBlocked'> | null,
  miesiac: string,
  thisMonth = kluczMiesiaca(),
): boolean {
  return !person?.isBlocked || miesiac < thisMonth
}
