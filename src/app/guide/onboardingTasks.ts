import { msPerDay } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { lastMeaningfulEntry } from '@/core/leads/leadHistory'
import { isSampleLead } from '@/core/leads/leadVocabulary'
import type { LoadedLead } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { readStored, writeStored } from '@/platform/deviceStore'

const onboardingDays = 7
const onboardingDismissedKey = 'kelvo_onboarding_dismissed'

export interface OnboardingTask {
  id: string
  label: string
  description: string
  done: boolean
}

interface FirstWeek {
  email: string
  leads: readonly LoadedLead[]
  crmUsers: readonly Pick<UserProfile, 'email' | 'orgId'>[]
  userOrgId: string | null
  usesAi: boolean
  /** Only a manager can. */
  addsColleagues: boolean
}

export function isChecklistDismissed(): boolean {
  return readStored(onboardingDismissedKey) === 'true'
}

export function dismissChecklist(): void {
  writeStored(onboardingDismissedKey, 'true')
}

export function isRecentAccount({ createdAt }: Pick<UserProfile, 'createdAt'>, now = new Date()): boolean {
  return !createdAt || now.getTime() - Date.parse(createdAt) <= onboardingDays * msPerDay
}

export function onboardingTasks(week: FirstWeek): OnboardingTask[] {
  const { email: ownEmail, leads, crmUsers, userOrgId, usesAi, addsColleagues } = week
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
    { id: 'use_ai', label: 'onboarding.taskUseAI', description: 'onboarding.taskUseAIDesc', done: usesAi },
    {
      id: 'invite_colleague',
      label: 'onboarding.taskInviteColleague',
      description: addsColleagues ? 'onboarding.taskInviteColleagueDesc' : 'onboarding.taskInviteColleagueAsk',
      done: crmUsers.some(
        ({ orgId, email }) => orgId === userOrgId && toLowerTrimmed(email) !== toLowerTrimmed(ownEmail),
      ),
    },
  ]
}
