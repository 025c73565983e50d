import { Progress } from '../Progress'

interface Props {
  value: number
  bench: { good: number; avg: number }
  color?: string
}

/** A bar with a mark where the figure starts to be good. */
export function PasekBenchmarku({ value, bench, color }: Props) {
  const scaleEnd = 1.5 * Math.max(bench.good, bench.avg) || 1
  return (
    <div aria-hidden className="relative py-0.75">
      <Progress value={(value / scaleEnd) * 100} color={color} />
      <span
        className="absolute inset-y-0 w-0.5 rounded-full bg-soft"
        style={{ left: `${(bench.good / scaleEnd) * 100}%` }}
      />
    </div>
  )
}
