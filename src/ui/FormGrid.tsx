import type { ReactNode } from 'react'
import { classes } from './classes'

const columnClasses = { 1: '', 2: 'md:grid-cols-2', 3: 'md:grid-cols-3', 4: 'md:grid-cols-4' }

interface Props {
  columns?: keyof typeof columnClasses
  className?: string
  children: ReactNode
}

/** Fields side by side, and one under the other on phones. `<Field full>` or `col-span-full` takes a whole row. */
export function FormGrid({ columns = 2, className, children }: Props) {
  return <div className={classes('grid grid-cols-1 gap-4', columnClasses[columns], className)}>{children}</div>
}
