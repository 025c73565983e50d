/*
 * Turns a coach's insight into the label, tone and icon of its tag. The model's own tag comes
 * first; without one, the health score picks a band that maps to a tag name.
 */
import { CirclePause, Flame, Ghost, ShieldAlert, Thermometer } from 'lucide-react'
import type { Icon } from '@/ui/icon'
import type { Tone } from '@/ui/tones'
import type { LeadInsight } from './generateDailyCoach'
import { healthBand } from './leadHealthScore'

interface CoachTag {
  labelKey: string
  tone: Tone
  icon?: Icon
}

const warm: CoachTag = { labelKey: 'dailyCoach.tagWarm', tone: 'warning' }

/** A model that answers in another language tends to translate the tag into English. */
const tags: (CoachTag & { names: string[] })[] = [
  { names: ['GORĄCY', 'HOT'], labelKey: 'dailyCoach.tagHot', tone: 'danger', icon: Flame },
  { names: ['LETNI', 'WARM'], ...warm, icon: Thermometer },
  { names: ['UTKNĄŁ', 'STUCK'], labelKey: 'dailyCoach.tagStuck', tone: 'neutral', icon: CirclePause },
  { names: ['ZNIKNĄŁ', 'GONE'], labelKey: 'dailyCoach.tagGone', tone: 'info', icon: Ghost },
  { names: ['BLOKUJE SIĘ', 'BLOCKING'], labelKey: 'dailyCoach.tagBlocking', tone: 'warning', icon: ShieldAlert },
]

/**
 * Each value must stand among the `names` above, or its band would fall through to the plain warm
 * tag.
 */
const tagOfBand = { hot: 'HOT', warm: 'WARM', cold: 'GONE' }

/**
 * Names must match exactly. An unknown one, such as 'CHAUD', gives `warm` without an icon.
 */
export function coachTagOf({ tag, _score }: Pick<LeadInsight, 'tag' | '_score'>): CoachTag {
  const name = tag ?? tagOfBand[healthBand(_score)]
  return tags.find(({ names }) => names.includes(name)) ?? warm
}
