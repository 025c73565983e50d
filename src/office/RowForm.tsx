import type { ReactNode } from 'react'
import { classes } from '@/ui/classes'
import { focusFirstField } from '@/ui/fieldTies'

interface Props {
  className?: string
  /** One button of them is of the type "submit": Enter presses it. */
  children: ReactNode
}

/** What unfolds in a matter's row to be filled in. One begins in its first field. */
export function RowForm({ className, children }: Props) {
  return (
    <form
      ref={focusFirstField}
      onSubmit={(event) => event.preventDefault()}
      className={classes('flex gap-2 rounded-md bg-fill p-3', className)}
    >
      {children}
    </form>
  )
}
