import type { ComponentProps } from 'react'
import { Dot } from '@/ui/Dot'

interface Props {
  label: string
  dot: ComponentProps<typeof Dot>
  checked: boolean
  onToggle: () => unknown
}

/** A status or a label to tick, in a flush popover. */
export function TickRow({ label, dot, checked, onToggle }: Props) {
  return (
    <label className="popup-row min-w-0">
      <input type="checkbox" className="tick" checked={checked} onChange={onToggle} />
      <Dot {...dot} />
      <span className="truncate">{label}</span>
    </label>
  )
}
