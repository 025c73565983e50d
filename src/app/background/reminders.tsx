import { useReminders } from '../reminders/useReminders'
import type { BinderProps } from '../root'

export default function Reminders({ root }: BinderProps) {
  useReminders(root)
  return null
}
