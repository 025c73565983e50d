import { classes } from '@/ui/classes'
import { type Tone, toneColor } from '@/ui/tones'

/** Ten dots, as many filled as the lead has points. The figure stands beside them. */
export function ScoreDots({ score, tone, className }: { score: number; tone: Tone; className?: string }) {
  return (
    <span aria-hidden className={classes('flex flex-none gap-0.75', className)}>
      {Array.from({ length: 10 }, (_, place) => (
        <span
          key={place}
          className="size-1.5 rounded-full bg-line-strong"
          style={place < score ? { background: toneColor(tone) } : undefined}
        />
      ))}
    </span>
  )
}
