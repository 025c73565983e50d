import { Area } from '@/ui/Area'
import { ChatPlace, NoticeStrip } from '@/ui/Notice'
import { CurrentView } from './CurrentView'
import { TrainerSign } from './KeptTrainer'
import type { BinderProps } from './root'

/** The super administrator's console brings its own menu and bars. */
export function ConsoleLayout({ root }: BinderProps) {
  return (
    <Area className="flex h-dvh flex-col">
      <TrainerSign root={root} />
      <NoticeStrip />
      <main className="min-h-0 flex-1 overflow-y-auto pb-18">
        <CurrentView root={root} />
      </main>
      {/* Lies over the free strip at the end of the main area. */}
      <ChatPlace className="fixed right-4 bottom-[max(0.75rem,env(safe-area-inset-bottom))] z-header flex items-center gap-2" />
    </Area>
  )
}
