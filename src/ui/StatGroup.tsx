import type { ReactNode } from 'react'
import { classes } from './classes'

/** Figures that belong together: one panel with dividers. The tiles share the width and wrap where it runs out. */
export function StatGroup({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <div className={classes('panel overflow-clip', className)}>
      <div className="-mt-px -ml-px flex flex-wrap *:min-w-min! *:flex-1 *:basis-36 *:border-t *:border-l *:px-4 *:py-3.5 narrow:*:p-3">
        {children}
      </div>
    </div>
  )
}
