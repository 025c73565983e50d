import { chartColor } from './chartColors'

interface Props {
  dane: readonly number[]
  kolor?: string
  w?: number
  h?: number
}

/** A line without axes, for a table's cell. */
export function MiniWykres({ dane, kolor = chartColor(0), w = 90, h = 28 }: Props) {
  const lowest = Math.min(...dane)
  const span = Math.max(1, ...dane) - lowest || 1
  const step = w / Math.max(1, dane.length - 1)
  const points = dane.map((value, place) => `${place * step},${h - ((value - lowest) / span) * (h - 4) - 2}`)

  return (
    <svg aria-hidden width={w} height={h} className="overflow-visible">
      <polyline
        points={points.join(' ')}
        fill="none"
        stroke={kolor}
        strokeWidth={2}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </svg>
  )
}
