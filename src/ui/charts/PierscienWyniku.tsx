import { classes } from '../classes'
import { textTones, type Tone, toneColor } from '../tones'
import { useText } from '../useText'

const bands: { from: number; tone: Tone; verdictKey: string }[] = [
  { from: 75, tone: 'success', verdictKey: 'kit.scoreExcellent' },
  { from: 50, tone: 'accent', verdictKey: 'kit.scoreGood' },
  { from: 30, tone: 'warning', verdictKey: 'kit.scoreNeedsWork' },
  { from: -Infinity, tone: 'danger', verdictKey: 'kit.scoreCritical' },
]

const ring = { cx: 48, cy: 48, r: 40, fill: 'none', strokeWidth: 8, pathLength: 100 }

/** A score out of 100 with its verdict. */
export function PierscienWyniku({ score }: { score: number | null | undefined }) {
  const { t } = useText()
  const band = score == null ? undefined : bands.find(({ from }) => score >= from)
  const tone = band?.tone ?? 'outline'

  return (
    <div className="relative flex size-28 flex-none flex-col items-center justify-center">
      <svg aria-hidden viewBox="0 0 96 96" className="absolute inset-0 -rotate-90">
        <circle {...ring} className="stroke-fill-strong" />
        {score ? (
          <circle {...ring} stroke={toneColor(tone)} strokeLinecap="round" strokeDasharray={`${score} 100`} />
        ) : null}
      </svg>
      <span className="figure">{score ?? '—'}</span>
      <span className={classes('max-w-15 text-center text-2xs leading-3 font-medium', textTones[tone])}>
        {t(band?.verdictKey ?? 'kit.scoreNoData')}
      </span>
    </div>
  )
}
