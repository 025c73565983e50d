import { Area } from '@/ui/Area'
import { CurrentView } from './CurrentView'
import type { BinderProps } from './root'

/** The super administrator's console brings its own menu and bars. */
export function ConsoleLayout({ root }: BinderProps) {
  return (
    <Area>
      <main className="h-dvh overflow-y-auto">
        <CurrentView root={root} />
      </main>
    </Area>
  )
}
