import type { ReactNode } from 'react'
import { classes } from '@/ui/classes'
import { focusFirstField } from '@/ui/fieldTies'
import { StoredFields } from '@/ui/StoredFields'

interface Props {
  className?: string
  /** One button of them is of the type "submit": Enter presses it. */
  children: ReactNode
}

function begin(form: HTMLFormElement | null) {
  form?.scrollIntoView({ block: 'nearest' })
  focusFirstField(form)
}

/** What unfolds in a matter's row to be filled in. It comes into sight, and one begins in its first field. */
export function RowForm({ className, children }: Props) {
  return (
    <form ref={begin} onSubmit={(event) => event.preventDefault()} className="scroll-my-3 rounded-md bg-fill p-3">
      <StoredFields className={classes('flex gap-2', className)}>{children}</StoredFields>
    </form>
  )
}
