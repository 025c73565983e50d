import { type Mock, vi } from 'vitest'
import { adviserFrom, advisersAmong } from '@/app/derived/useAdviserOf'
import type { Root } from '@/app/root'
import type { Stored } from '@/core/database/documents'
import type { UserProfile } from '@/core/records/user'
import type { StepAfterCall } from '@/leads/contact/calls'
import type { TestPerson } from '@server/testing/startTestServer'

type Callback = (...args: never[]) => unknown

export type TestRoot = { [Name in keyof Root]: Root[Name] extends Callback ? Mock<Root[Name]> : Root[Name] }

const recorded = `setAiToast setIsAiProcessing setLeadsBeingRead requestConfirm clearCardDrafts closeLeads
  setPendingUndo setSelectedLeadsForExport setSelectedLeadId setQuickCalendarData setIsQuickCalendarModalOpen
  setNewMeeting setIsMeetingModalOpen setOutcomeModal setNoteToEdit setIsEditNoteModalOpen setShowCallPrompt
  setCallLeadInProgress setCallPromptMode`

/** As much of a person's root as handlers use, with these values besides. Its functions record how they are called. */
export function testRoot(
  person: Pick<TestPerson, 'uid' | 'email'>,
  values: { crmUsers?: readonly Stored<UserProfile>[] } & object = {},
): TestRoot {
  const own = { ...person, name: person.email, language: 'pl' as const }
  const root = {
    ...Object.fromEntries(recorded.split(/\s+/).map((name) => [name, () => {}])),
    setStepsAfterCalls: (change: (waiting: []) => StepAfterCall[]) => change([]).forEach((open) => open()),
    user: { orgId: 'biuro', ...person },
    leads: [],
    globalEvents: [],
    crmUsers: [],
    takenTime: [],
    myAssistantDelegations: [],
    adviserOf: adviserFrom(own, advisersAmong(values.crmUsers ?? [])),
    getDisplayName: (email: string) => email,
    ownerEmailForNewRecords: () => person.email,
    ...values,
  }
  const spied = Object.entries(root).map(([name, value]) => [name, typeof value === 'function' ? vi.fn(value) : value])
  return Object.fromEntries(spied)
}
