import type { ReactNode } from 'react'
import type { CalendarItem } from '@/core/records/calendar'
import { classes } from '@/ui/classes'

interface Props {
  item: CalendarItem
  color: string
  onOpen: (item: CalendarItem) => void
  className: string
  children: ReactNode
}

/** One day's piece of an entry over several days. */
export function SpanBar({ item, color, onOpen, className, children }: Props) {
  return (
    <button
      type="button"
      title={item.topic}
      disabled={item._rodoBusy}
      onClick={() => onOpen(item)}
      style={{ background: color, color: inkOn(color) }}
      className={classes(
        'flex flex-none items-center justify-between gap-1.5 overflow-hidden font-semibold',
        className,
      )}
    >
      {children}
    </button>
  )
}

/** Above this luminance dark letters have more contrast than white ones. */
const lightFrom = 0.2

function inkOn(color: string): string {
  const [red, green, blue] = [1, 3, 5].map((at) => (Number.parseInt(color.slice(at, at + 2), 16) / 255) ** 2.2)
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > lightFrom ? '#161a22' : '#ffffff'
}
