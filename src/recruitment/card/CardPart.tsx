/*
 * Supplies the common frame for the sections of a candidate's card and the label-and-value pair
 * used inside them.
 */
import type { ReactNode } from 'react'
import type { Icon } from '@/ui/icon'

/**
 * Only the title and the content are required; without an icon or actions the header simply omits
 * them.
 */
interface Props {
  title: ReactNode
  icon?: Icon
  actions?: ReactNode
  children: ReactNode
}

/** One matter of a candidate's card. */
export function CardPart({ title, icon: Leading, actions, children }: Props) {
  return (
    <section className="flex flex-col gap-2 border-b pb-4 last:border-b-0 last:pb-0">
      <header className="flex min-h-8 flex-wrap items-center gap-2">
        {Leading && <Leading size={16} className="text-muted" />}
        <h3 className="flex-1 font-semibold">{title}</h3>
        {actions}
      </header>
      {children}
    </section>
  )
}

/** A value of the record under its name. */
export function CandidateFact({ label, full, children }: { label: string; full?: boolean; children?: ReactNode }) {
  // With full set, the pair spans all columns of the surrounding grid, for values too long for
  // one.
  return (
    <dl className={full ? 'col-span-full' : undefined}>
      <dt className="caption">{label}</dt>
      <dd className="font-medium wrap-anywhere">{children}</dd>
    </dl>
  )
}
