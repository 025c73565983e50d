/*
 * Turns queue items into the short texts of rows and cards. Each function branches on `kind`,
 * which also tells TypeScript which fields exist, and what is left after the early returns is an
 * appointment. The translator is passed in, so these are plain functions that can be called
 * outside a component.
 */
import { etykietaZrodla, meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import type { Translate } from '@/core/texts/text'
import { warsawDateInDays } from '@/core/time/today'
import type { Tone } from '@/ui/tones'
import type { NewLeadItem, RenewalItem, SecretariatQueueItem } from '../workQueue'

/** "Mieszkanie · Warta · koniec ochrony 2026-03-01" */
export function renewalDetail({ category, insurer, endDate }: RenewalItem, t: Translate): string {
  // Without a category the general word for a policy stands in. A missing insurer is filtered out,
  // so no empty place is left between two dots.
  const line = category ? policyCategoryLabel(category, t) : t('secretariat.policy')
  return [line, insurer, `${t('secretariat.protectionEnds')} ${endDate}`].filter(Boolean).join(' · ')
}

/** The client, or what an adviser has entered for himself. */
export function itemName(item: SecretariatQueueItem, t: Translate): string {
  // A private entry without notes is named by its type of meeting.
  return item.kind === 'private' ? item.notes || meetingTypeLabel(item.topic, t) : item.leadName
}

export function withSource(text: string, { source }: NewLeadItem, t: Translate): string {
  return source ? `${text} · ${etykietaZrodla(source, t)}` : text
}

export function itemDetail(item: SecretariatQueueItem, t: Translate): string {
  if (item.kind === 'renewal') return renewalDetail(item, t)
  if (item.kind === 'newLead') return withSource(t('secretariat.newLeadNoContact'), item, t)
  return meetingTypeLabel(item.topic, t)
}

/**
 * The last day that still counts as soon: 7 days left gives 'warning', 8 gives 'neutral'.
 */
const soonDays = 7

/** The box at the start of a row: a large word, a small one, and how it should catch the eye. */
export function itemTime(item: SecretariatQueueItem, t: Translate): { main: string; below: string; tone: Tone } {
  if (item.kind === 'renewal') {
    const { days } = item
    // Past the end the sign is turned: -3 is shown as "+3" with the words for days after. The last
    // day itself, 0, still counts as days left.
    if (days < 0) return { main: `+${-days}`, below: t('secretariat.daysAfter'), tone: 'danger' }
    return { main: String(days), below: t('secretariat.daysLeft'), tone: days <= soonDays ? 'warning' : 'neutral' }
  }
  // An appointment without an hour gets a dash, so the box keeps its large line.
  const main = item.kind === 'newLead' ? t('secretariat.newBadge') : item.time || '—'
  return { main, below: dayInWords(item.date, t), tone: 'neutral' }
}

/**
 * Other days lose their year to fit the narrow box: '2026-03-09' becomes '03-09'. This relies on
 * dates written as year-month-day.
 */
function dayInWords(date: string, t: Translate): string {
  if (date === warsawDateInDays(0)) return t('secretariat.todayShort')
  if (date === warsawDateInDays(1)) return t('secretariat.tomorrowShort')
  if (date === warsawDateInDays(-1)) return t('secretariat.yesterdayShort')
  return date.slice(5)
}
