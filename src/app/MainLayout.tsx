import { type RefObject, useEffect, useRef } from 'react'
import { Area } from '@/ui/Area'
import { NoticeStrip } from '@/ui/Notice'
import { Binders } from './binders/Binders'
import { barBinders } from './binders/binderTables'
import { CurrentView } from './CurrentView'
import { TrainerSign } from './KeptTrainer'
import { SideMenu } from './menu/SideMenu'
import { PullIndicator } from './native/PullIndicator'
import type { BinderProps } from './root'

export function MainLayout({ root }: BinderProps) {
  const area = useRef<HTMLElement>(null)
  useFocusAfterMove(area, root.view)

  return (
    <div className="isolate flex h-dvh overflow-hidden">
      <SideMenu root={root} />
      <Area className="relative flex min-w-0 flex-1 flex-col">
        <Binders of={barBinders} root={root} />
        <TrainerSign root={root} />
        <NoticeStrip />
        {/* Keyed, so that each view starts at its top. */}
        <main
          ref={area}
          key={root.view}
          tabIndex={-1}
          className="relative min-h-0 flex-1 overflow-y-auto bg-surface pb-[env(safe-area-inset-bottom)] outline-none"
        >
          <PullIndicator area={area} />
          <CurrentView root={root} />
        </main>
      </Area>
    </div>
  )
}

/** The keyboard and a screen reader go on from the new view, or from the field that it has chosen itself. */
function useFocusAfterMove(area: RefObject<HTMLElement | null>, view: string) {
  const shownView = useRef(view)
  useEffect(() => {
    if (view === shownView.current) return
    shownView.current = view
    // A frame later, when the menu's drawer has given the focus back. A window that opened meanwhile keeps it.
    const frame = requestAnimationFrame(() => {
      const taken = document.activeElement?.closest('main, [role="dialog"], [role="alertdialog"]')
      if (!taken) area.current?.focus({ preventScroll: true })
    })
    return () => cancelAnimationFrame(frame)
  }, [area, view])
}
