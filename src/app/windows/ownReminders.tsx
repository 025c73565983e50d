import type { CalendarItem } from '@/core/records/calendar'
import { reminderTexts } from '@/core/time/reminderTexts'
import { minutesAheadOf } from '../reminders/dueReminders'
import { ReminderNotice } from '../reminders/ReminderNotice'
import { showRemindedItem } from '../reminders/showRemindedItem'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

/** The reminders that the browser would not show. As there, each stays until the person acts. */
export default function OwnReminders({ root }: BinderProps) {
  const { ownReminders, setOwnReminders } = root
  const actions = useActions(root, { showRemindedItem })

  function close(item: CalendarItem) {
    setOwnReminders((old) => old.filter((other) => other !== item))
  }

  return ownReminders.map((item) => {
    const { title, body } = reminderTexts(item, minutesAheadOf(item))
    return (
      <ReminderNotice
        key={`${item.id} ${item.date} ${item.time}`}
        title={title}
        onClose={() => close(item)}
        onOpen={() => {
          close(item)
          actions.showRemindedItem(item)
        }}
      >
        <p>{body}</p>
      </ReminderNotice>
    )
  })
}
