import type { DevBoardNote } from '@/core/records/devBoard'
import { type Tone, toneColor } from '@/ui/tones'
import { edgeOf } from './edgeOf'

export type NoteStatus = NonNullable<DevBoardNote['status']>
export type NotePriority = NonNullable<DevBoardNote['priority']>
export type ChangeNote = (changes: (note: DevBoardNote) => Partial<DevBoardNote>) => void

export const noteStatuses: readonly { status: NoteStatus; labelKey: string; tone: Tone }[] = [
  { status: 'idea', labelKey: 'devboard.statusIdea', tone: 'neutral' },
  { status: 'review', labelKey: 'devboard.statusReview', tone: 'warning' },
  { status: 'in_progress', labelKey: 'devboard.colInProgress', tone: 'info' },
  { status: 'done', labelKey: 'devboard.colDone', tone: 'success' },
  { status: 'rejected', labelKey: 'devboard.statusRejected', tone: 'danger' },
]

export const notePriorities: readonly { priority: NotePriority; labelKey: string; tone: Tone }[] = [
  { priority: 'low', labelKey: 'devboard.priorityLow', tone: 'neutral' },
  { priority: 'medium', labelKey: 'devboard.priorityMedium', tone: 'warning' },
  { priority: 'high', labelKey: 'devboard.priorityHigh', tone: 'danger' },
]

export const statusOf = ({ status }: DevBoardNote): NoteStatus => status ?? 'idea'
export const priorityOf = ({ priority }: DevBoardNote): NotePriority => priority ?? 'medium'

/** The mark at a note's left edge. */
export function priorityEdge(note: DevBoardNote) {
  const tone = notePriorities.find(({ priority }) => priority === priorityOf(note))?.tone ?? 'neutral'
  return edgeOf(toneColor(tone))
}
