import type { ComponentProps } from 'react'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'

interface Props extends ComponentProps<'p'> {
  icon: Icon
  isGrave: boolean
}

/** A line of warning above a lead's row, flush with the name. */
export function RowNotice({ icon: Sign, isGrave, children, ...line }: Props) {
  return (
    <p
      {...line}
      className={classes(
        'relative -mb-1 flex gap-1.5 pt-1.25 pr-3 pl-11 text-xs/4.5 font-medium @2xl/area:pl-32 wide:pl-40',
        isGrave ? 'text-danger-text' : 'text-warning-text',
      )}
    >
      <Sign size={14} className="mt-0.5 flex-none" />
      <span className="flex flex-wrap gap-x-3">{children}</span>
    </p>
  )
}
