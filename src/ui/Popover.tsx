import { Popover as Base } from '@base-ui/react/popover'
import { type ReactElement, type ReactNode, useState } from 'react'
import { classes } from './classes'
import { FieldContext } from './fieldTies'
import { floating, type Placement } from './placement'

interface Props extends Placement {
  /** A Button, IconButton or Chip. */
  trigger: ReactElement
  title?: string
  /** Without it the popover keeps its own state. */
  open?: boolean
  onOpenChange?: (open: boolean) => void
  /** No padding, for rows of class `popup-row`. */
  flush?: boolean
  className?: string
  children: ReactNode | ((close: () => void) => ReactNode)
}

/** A small panel at a button: filters, a colour, an explanation. */
export function Popover({
  trigger,
  title,
  open,
  onOpenChange,
  side = 'bottom',
  align = 'start',
  flush,
  className,
  children,
}: Props) {
  const [ownOpen, setOwnOpen] = useState(false)

  function setOpen(next: boolean) {
    setOwnOpen(next)
    onOpenChange?.(next)
  }

  return (
    <Base.Root open={open ?? ownOpen} onOpenChange={setOpen}>
      <Base.Trigger render={trigger} />
      <Base.Portal>
        <Base.Positioner {...floating} side={side} align={align}>
          <Base.Popup className={classes('popup min-w-52', flush ? 'p-1' : 'p-3', className)}>
            {title && (
              <Base.Title className={classes('text-sm font-semibold', flush ? 'px-2.25 py-1.5' : 'mb-2')}>
                {title}
              </Base.Title>
            )}
            <FieldContext value={null}>
              {typeof children === 'function' ? children(() => setOpen(false)) : children}
            </FieldContext>
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
