/*
 * Draws a label, a figure and a bar filled to the figure's share of a maximum.
 */
import type { ReactNode } from 'react'
import { Progress } from '@/ui/Progress'
import type { Tone } from '@/ui/tones'

interface Props {
  label: string
  value: number
  /** What the whole bar stands for. */
  max: number
  /**
   * Replaces the printed figure, which is otherwise the value itself; the bar's length still
   * follows value.
   */
  text?: ReactNode
  note?: ReactNode
  tone?: Tone
  color?: string
}

/** A named bar with its figure. */
export function FigureBar({ label, value, max, text = value, note, tone, color }: Props) {
  // The divisor is at least 1, so an empty period gives 0/1 = 0% where 0/0 would be NaN. With
  // value 3 and max 12 the bar gets 25.
  return (
    <div>
      <div className="mb-1 flex items-baseline justify-between gap-3 text-sm">
        <span className="text-soft">{label}</span>
        <span className="num text-right font-semibold">
          {text}
          {note && <small className="ml-1.5 text-xs font-normal text-muted">{note}</small>}
        </span>
      </div>
      <Progress label={label} value={(value / Math.max(1, max)) * 100} tone={tone} color={color} />
    </div>
  )
}
