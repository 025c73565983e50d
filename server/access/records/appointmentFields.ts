import type { Appointment } from '@/core/records/calendar'
import { flags, listOf, numbers, optional, text, texts, type FieldTypes } from '../fieldTypes'

/** A lead's meetings and the general entries share these; every screen with a calendar draws them. */
export const appointmentFields = optional({
  ...texts('date', 'time', 'endTime', 'topic', 'notes', 'reminderNote2', 'color', 'user', 'createdBy', 'createdAt'),
  ...texts('outcome', 'resolvedAt', 'confirmedAt', 'confirmedBy', 'projectId', 'projectName'),
  ...numbers('reminderMinutes', 'reminderMinutes2'),
  ...flags('completed', 'confirmed'),
  participants: listOf(text),
}) satisfies FieldTypes<Appointment>
