import { CalendarDays } from 'lucide-react'
import { dataPL } from '@/core/time/formatDates'
import type { DaySchedule } from '@/core/ai/voiceCommands'
import { Dialog } from '@/ui/Dialog'
import { EmptyState } from '@/ui/EmptyState'
import { useText } from '@/ui/useText'

interface Props {
  schedule: DaySchedule
  onClose: () => void
}

/** The answer to "what is my plan for tomorrow?". */
export function DayScheduleDialog({ schedule: { date, isToday, events }, onClose }: Props) {
  const { t } = useText('quickCapture')
  const day = isToday ? t('today') : dataPL(date)

  return (
    <Dialog
      size="sm"
      flush
      icon={CalendarDays}
      title={day}
      subtitle={t('scheduleModalSubtitle', { count: events.length })}
      onClose={onClose}
    >
      {events.length === 0 ? (
        <EmptyState icon={CalendarDays} title={t('toastNoEvents', { date: day })} />
      ) : (
        <ul className="divide-y">
          {events.map(({ time, title }, place) => (
            <li key={place} className="flex gap-3 px-5 py-3 narrow:px-4">
              <span className="num w-11 flex-none font-medium text-soft">{time}</span>
              <span className="min-w-0 wrap-break-word">{title}</span>
            </li>
          ))}
        </ul>
      )}
    </Dialog>
  )
}
