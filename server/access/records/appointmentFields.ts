import type { Appointment } from '@/core/records/calendar'
import { type FieldTypes, flags, listOf, longTexts, numbers, optional, text, texts } from '../fieldTypes'

/** A lead's meetings and the general entries share these; every screen with a calendar draws them. */
export const appointmentFields = optional({
  ...texts('date', 'time', 'endTime', 'color', 'user', 'createdBy', 'createdAt'),
  ...longTexts('topic', 'notes', 'reminderNote2'),
  ...texts('resolvedAt', 'confirmedAt', 'confirmedBy', 'projectId', 'projectName'),
  ...longTexts('outcome'),
  ...numbers('reminderMinutes', 'reminderMinutes2'),
  ...flags('completed', 'confirmed'),
  participants: listOf(text),
}) satisfies FieldTypes<Appointment>
