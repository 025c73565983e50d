import { allowsScope } from '@/core/people/delegationRules'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Lead } from '@/core/records/lead'
import type { ActingAs, DelegationScopeKey } from '@/core/records/secretariat'

interface Worker {
  email: string
  actingAs: ActingAs | null
  servedBossCalendarEmails: readonly string[]
  isActuallyAdminMode: boolean
}

/** In whose name the person writes, and whose entries he may change. */
export function accessOf({ email, actingAs, servedBossCalendarEmails, isActuallyAdminMode }: Worker) {
  function ownerEmailForNewRecords(scope: DelegationScopeKey): string {
    return (allowsScope(actingAs, scope) && actingAs?.bossEmail) || email
  }

  function isServedBossEmail(someone: string | null | undefined): boolean {
    return !!actingAs?.bossEmail && toLowerTrimmed(someone) === toLowerTrimmed(actingAs.bossEmail)
  }

  function meetingOwnerForLead(lead: Pick<Lead, 'agentEmail'> | null | undefined): string {
    const agent = toLowerTrimmed(lead?.agentEmail)
    return servedBossCalendarEmails.includes(agent) ? agent : ownerEmailForNewRecords('calendar')
  }

  function canEditCalendarEntry(owner: string | null | undefined): boolean {
    if (isActuallyAdminMode || !owner || toLowerTrimmed(owner) === email) return true
    return servedBossCalendarEmails.includes(toLowerTrimmed(owner))
  }

  return { ownerEmailForNewRecords, isServedBossEmail, meetingOwnerForLead, canEditCalendarEntry }
}
