import { ChevronDown } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import { classes } from './classes'
import type { Icon } from './icon'

interface Props {
  title: ReactNode
  icon?: Icon
  badge?: ReactNode
  actions?: ReactNode
  /** Without it the section keeps its own state, starting from `defaultOpen`. */
  open?: boolean
  defaultOpen?: boolean
  onToggle?: (open: boolean) => void
  id?: string
  className?: string
  children: ReactNode
}

/** A part of a panel that folds. Its content is drawn only while it is open. */
export function Section({
  title,
  icon: Leading,
  badge,
  actions,
  open,
  defaultOpen = false,
  onToggle,
  id,
  className,
  children,
}: Props) {
  const [ownOpen, setOwnOpen] = useState(defaultOpen)
  const bodyId = useId()
  const isOpen = open ?? ownOpen

  function toggle() {
    setOwnOpen(!isOpen)
    onToggle?.(!isOpen)
  }

  return (
    <section id={id} className={classes('border-b last:border-b-0', className)}>
      <div className="group/head relative flex min-h-11 items-center gap-2">
        <h3 className="min-w-0 flex-1">
          <button
            type="button"
            aria-expanded={isOpen}
            aria-controls={isOpen ? bodyId : undefined}
            onClick={toggle}
            className="flex w-full items-center gap-2 rounded-sm py-1 text-left font-semibold after:absolute after:inset-0"
          >
            {Leading && <Leading size={16} className="flex-none text-muted" />}
            {title}
          </button>
        </h3>
        {badge}
        {actions && <div className="relative flex items-center gap-1">{actions}</div>}
        <ChevronDown
          className={classes(
            'pointer-events-none text-muted transition group-hover/head:text-text',
            isOpen && 'rotate-180',
          )}
        />
      </div>
      {isOpen && (
        <div id={bodyId} className="animate-appear pb-3.5">
          {children}
        </div>
      )}
    </section>
  )
}
