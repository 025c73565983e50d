import { msPerDay } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/emails'
import { lastMeaningfulEntry } from '@/core/leads/leadHistory'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import type { LoadedLead } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'

const onboardingDays = 7

export interface OnboardingTask {
  id: string
  label: string
  description: string
  done: boolean
}

export interface FirstWeek {
  user: Pick<UserProfile, 'email' | 'createdAt'>
  leads: readonly LoadedLead[]
  crmUsers: readonly Pick<UserProfile, 'email' | 'orgId'>[]
  userOrgId: string | null
}

export function isRecentAccount({ createdAt }: FirstWeek['user'], now: Date): boolean {
  return !createdAt || now.getTime() - Date.parse(createdAt) <= onboardingDays * msPerDay
}

export function onboardingTasks({ user, leads, crmUsers, userOrgId }: FirstWeek, hasUsedAi: boolean): OnboardingTask[] {
  const clients = leads.filter((lead) => !isSampleLead(lead) && !lead.deleted)
  return [
    {
      id: 'add_client',
      label: 'onboarding.taskAddClient',
      description: 'onboarding.taskAddClientDesc',
      done: clients.length > 0,
    },
    {
      id: 'add_note',
      label: 'onboarding.taskAddNote',
      description: 'onboarding.taskAddNoteDesc',
      // Of the history the list knows only the newest entry, and the one that says "added" is no note.
      done: clients.some(({ lastHistoryEntry: entry }) => entry && lastMeaningfulEntry([entry])),
    },
    {
      id: 'schedule_meeting',
      label: 'onboarding.taskScheduleMeeting',
      description: 'onboarding.taskScheduleMeetingDesc',
      done: leads.some(({ meetings }) => meetings.some(({ completed }) => !completed)),
    },
    { id: 'use_ai', label: 'onboarding.taskUseAI', description: 'onboarding.taskUseAIDesc', done: hasUsedAi },
    {
      id: 'invite_colleague',
      label: 'onboarding.taskInviteColleague',
      description: 'onboarding.taskInviteColleagueDesc',
      done: crmUsers.some(
        ({ orgId, email }) => orgId === userOrgId && toLowerTrimmed(email) !== toLowerTrimmed(user.email),
      ),
    },
  ]
}
