import type { Appointment } from '@/core/records/calendar'
import { appointmentLimits } from '@/core/limits/textLimits'
import { all, type FieldTypes, flags, listOf, numbers, oneOf, optional, text, texts, textUpTo } from '../fieldTypes'

/** A lead's meetings and the general entries share these; every screen with a calendar draws them. */
export const appointmentFields = optional({
  ...texts('date', 'time', 'endTime', 'color', 'user', 'createdBy', 'createdAt'),
  ...all(textUpTo(appointmentLimits.storedText), 'topic', 'notes', 'reminderNote2', 'outcome'),
  ...texts('resolvedAt', 'confirmedAt', 'confirmedBy', 'projectId', 'projectName'),
  ...numbers('reminderMinutes', 'reminderMinutes2'),
  ...flags('completed', 'confirmed'),
  participants: listOf(text),
  kind: oneOf('meeting', ''),
}) satisfies FieldTypes<Appointment>
