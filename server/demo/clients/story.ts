import type { FactData, FactType } from '@/core/records/lifeProfile'
import type { demoLabels } from '../staff'
import type { ProductKey } from './products'

/** A kind of client. Its texts belong together, so that a card reads like one person's. */
export interface Story {
  /** A firm's name begins with one of these; a person has none. */
  firms?: string[]
  sex?: 'woman' | 'man'
  /** Of the person or the firm. */
  age: [min: number, max: number]
  identities: string[]
  /** What he came for, then what he may buy later. */
  products: [ProductKey, ...ProductKey[]]
  /** What the first talk brought. */
  talk: string
  nextSteps: string[]
  sticky: string
  facts: StoryFact[]
  label?: (typeof demoLabels)[number]['id']
}

export type StoryFact = { type: FactType; label: string; age?: number; inMonths?: number } & Pick<
  FactData,
  'name' | 'relation' | 'category' | 'count'
>
