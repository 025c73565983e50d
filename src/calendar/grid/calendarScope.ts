// Whose calendar the screen shows.
import { toLowerTrimmed } from '@/core/contact/emails'
import { nameOfChosen, withoutAdviser } from '@/core/people/people'
import type { CalendarItem } from '@/core/records/calendar'
import type { UserProfile } from '@/core/records/user'
import { isRealOfficeId, isSuperAdminEmail } from '@/core/people/roles'
import type { Translate } from '@/core/texts/text'

type CalendarPerson = Pick<UserProfile, 'email' | 'orgId' | 'color' | 'kalendarzBlokady'> & { name?: string }

export interface CalendarScope {
  user: CalendarPerson
  agents: readonly CalendarPerson[]
  /** The adviser in whose calendar an assistant works. */
  servedEmail?: string
  viewAllCalendars: boolean
  isActuallyAdminMode: boolean
  selectedAgentFilter: string
}

/**
 * The filter counts only in admin mode. An empty result means that nobody is chosen, and callers
 * test it as false.
 */
function chosenEmail({ isActuallyAdminMode, selectedAgentFilter }: CalendarScope): string {
  return isActuallyAdminMode && selectedAgentFilter !== 'all' ? toLowerTrimmed(selectedAgentFilter) : ''
}

/**
 * `email` must come in trimmed lower case, since only the stored address is normalised here.
 */
function personAt(email: string, people: readonly CalendarPerson[]): CalendarPerson | undefined {
  return people.find((person) => toLowerTrimmed(person.email) === email)
}

/**
 * Without a real office there are no colleagues, so people don't see each other merely because
 * they share an id such as 'individual'.
 */
function officeAgents({ user, agents }: CalendarScope): readonly CalendarPerson[] {
  if (isSuperAdminEmail(user.email)) return agents
  return isRealOfficeId(user.orgId) ? agents.filter(({ orgId }) => orgId === user.orgId) : []
}

export function showsSeveralPeople({ viewAllCalendars, isActuallyAdminMode }: CalendarScope): boolean {
  return viewAllCalendars || isActuallyAdminMode
}

/** Where several people's items stand side by side, those of the others are named: a colour alone tells too little. */
export function colleagueOf(item: CalendarItem, scope: CalendarScope): string | undefined {
  const owner = toLowerTrimmed(item.user)
  if (!showsSeveralPeople(scope) || chosenEmail(scope) || owner === toLowerTrimmed(scope.user.email)) return undefined
  // An owner who isn't among the agents, or has no name there, appears as an address.
  return personAt(owner, scope.agents)?.name || owner
}

export function itemsInScope(items: readonly CalendarItem[], scope: CalendarScope): CalendarItem[] {
  const me = toLowerTrimmed(scope.user.email)
  // Without a served adviser this is the user again, and the set below drops the duplicate.
  const served = toLowerTrimmed(scope.servedEmail ?? me)
  const colleagues = showsSeveralPeople(scope) ? officeAgents(scope).map(({ email }) => email) : []
  const owners = new Set([me, served, ...colleagues].map(toLowerTrimmed))
  const seesAll = isSuperAdminEmail(me)
  const chosen = chosenEmail(scope)
  // Then the list holds nothing else, and the calendars of those who have left.
  if (chosen === withoutAdviser) return [...items]

  return items.filter((item) => {
    const owner = toLowerTrimmed(item.user)
    // Participants are compared as they stand, against addresses already in lower case.
    const isInvited = item.participants?.some((email) => email === me || email === served)
    return (seesAll || owners.has(owner) || isInvited) && (!chosen || owner === chosen)
  })
}

/**
 * The chosen person comes first, then the served adviser, then the user. If the other person isn't
 * among the agents the result is undefined and not the user's own blocks, which would show one
 * person's reserved time in another's calendar.
 */
export function blocksInScope(scope: CalendarScope) {
  const other = chosenEmail(scope) || toLowerTrimmed(scope.servedEmail)
  return (other ? personAt(other, scope.agents) : scope.user)?.kalendarzBlokady
}

/**
 * The order of the checks is the rule: a chosen person outranks the team view, and the team view
 * outranks the served adviser.
 */
export function scopeTitle(scope: CalendarScope, t: Translate): string {
  const chosen = chosenEmail(scope)
  const scheduleOf = (email: string) => `${t('calendar.scheduleOf')} ${nameOfChosen(email, officeAgents(scope))}`
  if (chosen) return scheduleOf(chosen)
  if (scope.viewAllCalendars) return t('calendar.teamView')
  return scope.servedEmail ? scheduleOf(toLowerTrimmed(scope.servedEmail)) : t('calendar.mySchedule')
}
