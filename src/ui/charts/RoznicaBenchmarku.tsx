import { TrendingDown, TrendingUp } from 'lucide-react'
import { Badge } from '../Badge'

interface Props {
  value: number
  bench: { avg?: number | null; label: string } | null | undefined
  /** Lower is better. */
  invert?: boolean
}

/** How far a figure lies on the good or the bad side of an average. */
export function RoznicaBenchmarku({ value, bench, invert }: Props) {
  if (bench?.avg == null || value === bench.avg) return null
  const better = invert ? value < bench.avg : value > bench.avg

  return (
    <Badge tone={better ? 'success' : 'warning'} icon={better ? TrendingUp : TrendingDown}>
      {`${better ? '+' : ''}${Math.round(Math.abs(value - bench.avg))} vs. ${bench.label}`}
    </Badge>
  )
}
