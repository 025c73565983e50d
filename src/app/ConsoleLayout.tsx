import { Area } from '@/ui/Area'
import { NoticeStrips } from '@/ui/Notice'
import { CurrentView } from './CurrentView'
import type { BinderProps } from './root'

/** The super administrator's console brings its own menu and bars. */
export function ConsoleLayout({ root }: BinderProps) {
  return (
    <Area className="flex h-dvh flex-col">
      <NoticeStrips />
      <main className="min-h-0 flex-1 overflow-y-auto pb-18">
        <CurrentView root={root} />
      </main>
    </Area>
  )
}
