import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { withoutSwitchedOff } from '@/core/people/people'
import { endsSoonDays } from '@/core/policies/renewals'
import type { GlobalEvent, TeamOccupancy } from '@/core/records/calendar'
import type { LoadedLead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { AdviserOf, Coworker, SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { reservedTime, type TakenTerm } from '@/leads/meetings/takenTerms'
import { daysUntilDate } from '@/secretariat/hardDeadlines'
import { countToChase } from '@/secretariat/officeDocuments'
import {
  useAbsences,
  useAssistantTasks,
  useHardDeadlines,
  useOfficeDocuments,
  useSecretariatRequests,
} from '@/secretariat/officeLists'
import { findNewLeadsForSecretariat, findRenewalsDue, type SecretariatQueue } from '@/secretariat/workQueue'
import type { DiaryOwner } from './calendar/calendarGrid'

export interface SecretariatSources {
  user: SessionUser
  orgId: string
  /** All that the assistant may read, her advisers' among them. */
  leads: readonly LoadedLead[]
  /** Without those that the advisers keep to themselves. */
  servedLeads: readonly LoadedLead[]
  globalEvents: readonly Stored<GlobalEvent>[]
  occupancy: readonly Stored<TeamOccupancy>[]
  takenTime: readonly TakenTerm[]
  queue: SecretariatQueue
  /** The advisers who let her into their calendars. */
  bosses: readonly Delegation[]
  /** All whom she serves: any of them may order something. */
  advisers: readonly Delegation[]
  coworkers: readonly Coworker[]
  adviserOf: AdviserOf
}

const urgentDays = 3

const blocksOf = (coworkers: readonly Coworker[], adviser: string) =>
  coworkers.find(({ email }) => toLowerTrimmed(email) === toLowerTrimmed(adviser))?.kalendarzBlokady

export type SecretariatData = ReturnType<typeof useSecretariatData>

/** What several sections of the workspace share. Heavy lists are worked out once for each change of their input. */
export function useSecretariatData(sources: SecretariatSources) {
  const { user, orgId, leads, servedLeads, globalEvents, occupancy, queue, bosses, coworkers } = sources
  const bossEmails = bosses.map(({ bossEmail }) => toLowerTrimmed(bossEmail))
  const adviserUids = sources.advisers.map(({ bossUid }) => bossUid)
  const deadlines = useHardDeadlines({ ownerEmails: bossEmails })

  const own: DiaryOwner = {
    bossUid: user.uid,
    bossEmail: user.email,
    bossName: translate('sek.BossCalendarPanel.ja', { name: user.name || user.email }),
    scope: { calendar: true },
    toJa: true,
  }

  return {
    ...sources,
    /** Who can be asked, and given a client. */
    presentBosses: withoutSwitchedOff(bosses, coworkers, ({ bossUid }) => bossUid),
    people: [own, ...bosses.map((boss) => ({ ...boss, blocks: blocksOf(coworkers, boss.bossEmail) }))],
    /** With the time that her advisers' other clients take. */
    calendarEntries: [...globalEvents, ...reservedTime(occupancy, leads)],
    lists: {
      toCall: queue.toCall,
      today: queue.today,
      tomorrow: queue.tomorrow,
      overdue: queue.overdue,
      renewals: findRenewalsDue(servedLeads, bosses, {
        horizonDays: endsSoonDays,
        skipInProgress: true,
      }),
      newLeads: findNewLeadsForSecretariat(servedLeads, bosses),
    },
    requests: useSecretariatRequests({ assistantUid: user.uid }),
    tasks: useAssistantTasks(user.uid, adviserUids),
    absences: useAbsences(orgId).records,
    urgentDeadlines: deadlines.records.filter(({ status, date }) => {
      const days = daysUntilDate(date)
      return status === 'active' && days !== null && days <= urgentDays
    }).length,
    documentsToChase: countToChase(useOfficeDocuments(orgId, { served: adviserUids }).records),
  }
}
