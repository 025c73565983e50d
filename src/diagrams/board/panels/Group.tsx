import type { ReactNode } from 'react'

/** A caption with what it names, in the side panel. */
export function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-1.5">
      <h2 className="caption">{title}</h2>
      {children}
    </section>
  )
}
