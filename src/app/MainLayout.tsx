import { useRef } from 'react'
import { Area } from '@/ui/Area'
import { Binders } from './binders/Binders'
import { barBinders } from './binders/binderTables'
import { CurrentView } from './CurrentView'
import { SideMenu } from './menu/SideMenu'
import { PullIndicator } from './native/PullIndicator'
import type { BinderProps } from './root'

export function MainLayout({ root }: BinderProps) {
  const area = useRef<HTMLElement>(null)

  return (
    <div className="isolate flex h-dvh overflow-hidden">
      <SideMenu root={root} />
      <Area className="flex min-w-0 flex-1 flex-col">
        <Binders of={barBinders} root={root} />
        {/* Keyed, so that each view starts at its top. */}
        <main ref={area} key={root.view} className="relative min-h-0 flex-1 overflow-y-auto bg-surface">
          <PullIndicator area={area} />
          <CurrentView root={root} />
        </main>
      </Area>
    </div>
  )
}
