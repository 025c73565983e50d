import type { CalendarItem } from '@/core/records/calendar'
import { PushReminderBanner } from '../banners/PushReminderBanner'
import { openMeetingEdit } from '../handlers/calendarHandlers'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

function openEntry(root: Root, entry: CalendarItem) {
  root.setPrzypomnienie(null)
  openMeetingEdit(root, { ...entry, isGlobalEvent: true })
}

export default function PushReminder({ root }: BinderProps) {
  const { przypomnienie, setPrzypomnienie, globalEvents } = root
  const actions = useActions(root, { openEntry })
  return (
    przypomnienie && (
      <PushReminderBanner
        przypomnienie={przypomnienie}
        wpis={globalEvents.find(({ id }) => id === przypomnienie.eventId)}
        onOtworzWpis={actions.openEntry}
        onZamknij={() => setPrzypomnienie(null)}
      />
    )
  )
}
