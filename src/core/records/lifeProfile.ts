import type { PolicyCategoryId } from './policy'

export type FactGroup = 'family' | 'assets' | 'work' | 'plans' | 'travel' | 'savings' | 'hobby'

export type FactType =
  | 'child'
  | 'spouse'
  | 'wedding'
  | 'house'
  | 'flat'
  | 'mortgage'
  | 'car'
  | 'farm'
  | 'company'
  | 'employees'
  | 'no_group'
  | 'purchase_plan'
  | 'build'
  | 'renewal'
  | 'later'
  | 'trip'
  | 'hobby'
  | 'savings'

/** Read from a note, taken from an approved needs analysis, or typed. */
export type FactSource = 'note' | 'apk' | 'manual'

export interface FactData {
  name?: string
  birthYear?: number
  relation?: string
  /** `YYYY-MM` */
  when?: string
  category?: PolicyCategoryId
  /** An area of the needs analysis. */
  area?: string
  count?: number
}

export interface LifeFact {
  id: string
  type: FactType
  group: FactGroup
  label: string
  data?: FactData
  source?: FactSource
  sourceDate?: string
  /** A removed fact stays in the list, so that it is not learned again. */
  dismissed?: boolean
}

export interface OpportunityKey {
  ruleId: string
  factId: string
  /** The year that the opportunity is about; 0 when it has no date. */
  cycle: number
}

export interface OpportunityDecision extends OpportunityKey {
  status: 'done' | 'snoozed' | 'never'
  decidedAt: string
  snoozeUntil?: string
}

export interface LifeProfile {
  facts?: LifeFact[]
  opportunities?: OpportunityDecision[]
  /** By `<factId>:<cycle>`: the month of the fact for which a reminder was planned, or "-". */
  reminded?: Record<string, string>
  updatedAt?: string
}
