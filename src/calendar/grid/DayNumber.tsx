import { classes } from '@/ui/classes'
import type { CalendarDay } from './calendarDays'

export function DayNumber({ day, className }: { day: CalendarDay; className?: string }) {
  return (
    <b
      className={classes(
        'num grid h-6.5 min-w-6.5 flex-none place-items-center rounded-full font-semibold',
        day.isToday ? 'bg-accent text-on-accent' : 'text-text',
        className,
      )}
    >
      {day.date.getDate()}
    </b>
  )
}
