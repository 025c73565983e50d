import { mergeLines } from '@/core/merging/mergeLines'
import type { LeadFields } from '@/core/records/lead'
import { withoutFields } from '../fields'

/** An adviser on the road and his assistant may change the sticky note at once: the lines of both stay. */
export function withBothStickyNotes<T extends LeadFields>(before: LeadFields | null, after: T): T {
  const { stickyOver, stickyNote = '' } = after
  if (stickyOver === undefined) return after
  const lead = withoutFields(after, ['stickyOver']) as T
  const now = before?.stickyNote ?? ''
  if (now === stickyOver || now === stickyNote) return lead
  return { ...lead, stickyNote: mergeLines(stickyOver, stickyNote, now) }
}
