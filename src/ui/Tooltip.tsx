import { Tooltip as Base } from '@base-ui/react/tooltip'
import type { ReactElement, ReactNode } from 'react'
import type { Placement } from './placement'

interface Props extends Placement {
  /** Without a text there is no tooltip. */
  text: ReactNode
  children: ReactElement
}

/** Never the only place where something is said: a finger cannot point. */
export function Tooltip({ text, side = 'top', align, children }: Props) {
  return (
    <Base.Root disabled={!text}>
      <Base.Trigger delay={400} render={children} />
      <Base.Portal>
        <Base.Positioner side={side} align={align} sideOffset={6} className="z-tooltip">
          <Base.Popup className="max-w-72 animate-appear rounded-md bg-text px-2 py-1.25 text-xs whitespace-pre-line text-surface">
            {text}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
