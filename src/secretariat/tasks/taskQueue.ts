import { toLowerTrimmed } from '@/core/contact/emails'
import type { OfficeTask } from '@/core/records/secretariat'
import { warsawDateInDays } from '@/core/time/today'
import type { Translate } from '@/core/texts/text'
import type { Tone } from '@/ui/tones'

const shownFinished = 10
const ranks = { urgent: 0, normal: 1, low: 2 }
const noDate = '9999'

type Queued = Pick<OfficeTask, 'status' | 'priority' | 'dueDate' | 'doneAt'>

/** The most pressing first. */
export function waitingTasks<Task extends Queued>(tasks: readonly Task[]): Task[] {
  return tasks
    .filter(({ status }) => status === 'open')
    .toSorted(
      (a, b) => ranks[a.priority] - ranks[b.priority] || (a.dueDate ?? noDate).localeCompare(b.dueDate ?? noDate),
    )
}

/** The last ones that were done, refused or cancelled. */
export function finishedTasks<Task extends Queued>(tasks: readonly Task[]): Task[] {
  return tasks
    .filter(({ status }) => status !== 'open')
    .toSorted((a, b) => (b.doneAt ?? '').localeCompare(a.doneAt ?? ''))
    .slice(0, shownFinished)
}

export type Holder = 'mine' | 'taken' | 'free' | 'absent' | 'colleague'

/**
 * Whose turn it is: addressed to her, taken by her, still free, with somebody for whom she stands in (`replaces` has
 * their addresses), or with a colleague.
 */
export function holderOf(
  { assistantUid, claimedBy }: Pick<OfficeTask, 'assistantUid' | 'claimedBy'>,
  { uid, email, replaces = [] }: { uid: string; email: string; replaces?: readonly string[] },
): Holder {
  if (assistantUid) return assistantUid === uid ? 'mine' : 'absent'
  if (!claimedBy) return 'free'
  if (toLowerTrimmed(claimedBy) === toLowerTrimmed(email)) return 'taken'
  return replaces.includes(claimedBy) ? 'absent' : 'colleague'
}

/** A message on it is for whoever has it in hand, or has ended it: nobody else takes note of it for her. */
export function isForOther(
  task: Pick<OfficeTask, 'status' | 'assistantUid' | 'claimedBy'>,
  me: Parameters<typeof holderOf>[1],
) {
  return task.status !== 'cancelled' && ['absent', 'colleague'].includes(holderOf(task, me))
}

export function dueBadge(
  { dueDate, dueTime }: Pick<OfficeTask, 'dueDate' | 'dueTime'>,
  t: Translate,
): { text: string; tone: Tone } | null {
  if (!dueDate) return null
  const p0 = dueTime ?? ''
  const today = warsawDateInDays(0)
  if (dueDate < today) return { text: t('sek.AssistantTasksPanel.poTerminie', { dueDate }), tone: 'danger' }
  if (dueDate === today) return { text: t('sek.AssistantTasksPanel.naDzis', { p0 }), tone: 'warning' }
  if (dueDate === warsawDateInDays(1)) return { text: t('sek.AssistantTasksPanel.naJutro', { p0 }), tone: 'info' }
  return { text: `${dueDate} ${p0}`.trim(), tone: 'neutral' }
}
