import type { ReactNode } from 'react'
import type { Icon } from '@/ui/icon'

interface Props {
  title: ReactNode
  icon?: Icon
  children: ReactNode
}

export function CaseSection({ title, icon: Leading, children }: Props) {
  return (
    <section className="flex flex-col gap-3 border-t pt-4">
      <h3 className="flex items-center gap-2 font-semibold">
        {Leading && <Leading className="text-muted" />}
        {title}
      </h3>
      {children}
    </section>
  )
}
