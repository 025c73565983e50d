import { translate } from '@/core/texts/text'
import type { GuideStep } from './guideStep'

export interface GuideTopic extends Pick<GuideStep, 'menuLabel' | 'dur'> {
  index: number
  isWatched: boolean
}

export interface TopicGroup {
  name: string
  topics: GuideTopic[]
}

/** One group a section name, also when the name comes back further down the table. */
export function groupTopics(steps: readonly GuideStep[], watched: readonly string[]): TopicGroup[] {
  const topics = steps.map((step, index) => ({ ...step, index, isWatched: watched.includes(step.file) }))
  const names = new Set(steps.map(({ section }) => section))
  return [...names].map((name) => ({ name, topics: topics.filter(({ section }) => section === name) }))
}

export function isGroupWatched({ topics }: TopicGroup): boolean {
  return topics.every(({ isWatched }) => isWatched)
}

export function formatGuideDuration(topics: readonly { dur?: number }[]): string {
  const seconds = topics.reduce((sum, { dur = 0 }) => sum + dur, 0)
  if (seconds === 0) return ''
  const minutes = Math.round(seconds / 60)
  return minutes === 0 ? translate('sek.GuideMenu.ponizejMinuty') : translate('sek.GuideMenu.minuty', { minutes })
}
