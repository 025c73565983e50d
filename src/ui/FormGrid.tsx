import type { ReactNode } from 'react'
import { classes } from './classes'

/** As many columns as there is room for. */
const columnClasses = {
  1: '',
  2: 'md:grid-cols-[repeat(auto-fill,minmax(max(10rem,(100%-1rem)/2),1fr))]',
  3: 'md:grid-cols-[repeat(auto-fill,minmax(max(9rem,(100%-2rem)/3),1fr))]',
  4: 'md:grid-cols-[repeat(auto-fill,minmax(max(8rem,(100%-3rem)/4),1fr))]',
}

interface Props {
  columns?: keyof typeof columnClasses
  className?: string
  children: ReactNode
}

/** Fields side by side, and one under the other on phones. `<Field full>` or `col-span-full` takes a whole row. */
export function FormGrid({ columns = 2, className, children }: Props) {
  return <div className={classes('grid grid-cols-1 gap-4', columnClasses[columns], className)}>{children}</div>
}
