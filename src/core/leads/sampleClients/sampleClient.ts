import type { HistoryEntry } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'

export interface SampleClient {
  name: string
  phone: string
  email: string
  status: string
  needs: string
  policyType: string
  /** The oldest first. */
  history: Pick<HistoryEntry, 'type' | 'content'>[]
  meetingDaysFromNow?: number
  meetingTime?: string
  meetingTopic?: string
  meetingNotes?: string
  activePolicy?: Policy
}

interface Story {
  name: string
  needs: string
  note: string
}

/**
 * The four sample clients in one language: a client for each stage of a sale. Their names stay as they are: by them
 * `withoutSampleMark` knows those that are stored.
 */
export interface SampleStories {
  fresh: Story
  contacted: Story & { nextStep: string }
  booked: Story & { nextStep: string }
  insured: Story & { product: string }
}
