import { Copy, TriangleAlert } from 'lucide-react'
import type { ReactNode } from 'react'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import { copyText } from '@/ui/copyText'
import { Section } from '@/ui/Section'
import { softTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { type Analysis, scoreTone, temperatureTone } from './storedAnalysis'

interface Props {
  analysis: Analysis
  onCopied: () => void
}

const box = 'rounded-md px-2.5 py-1 text-sm font-medium'

export function AnalysisView({ analysis, onCopied }: Props) {
  const { t } = useText()
  const { score, temperature, urgency, opener, cross_sell: ideas, draft_sms: sms } = analysis

  async function copySms() {
    if (await copyText(sms)) onCopied()
  }

  return (
    <>
      <div className="flex items-center gap-3">
        <p
          className={classes(
            'grid size-15 flex-none place-content-center rounded-lg text-center',
            softTones[scoreTone(score)],
          )}
        >
          <span className="figure">{score || '—'}</span>
          <span className="-mt-1 text-2xs">/10</span>
        </p>
        <div className="flex min-w-0 flex-col items-start gap-1">
          {temperature && <p className={classes(box, softTones[temperatureTone(temperature)])}>{temperature}</p>}
          {urgency && (
            <p className={classes(box, 'flex gap-1.5', softTones.warning)}>
              <TriangleAlert size={14} className="mt-0.5" />
              {urgency}
            </p>
          )}
        </div>
      </div>

      <dl className="grid gap-x-6 gap-y-3 @2xl/area:grid-cols-2">
        <Advice label={t('leadCard.siNextStep')}>{analysis.next_move}</Advice>
        <Advice label={t('leadCard.siOpener')}>{opener && <i>"{opener}"</i>}</Advice>
        <Advice label={t('leadCard.siAvoid')}>{analysis.avoid}</Advice>
        <Advice label={t('leadCard.siCrossSell')}>
          {ideas.length > 0 && (
            <span className="mt-0.5 flex flex-wrap gap-1">
              {ideas.map((idea) => (
                <Badge key={idea} tone="accent" title={idea}>
                  {idea}
                </Badge>
              ))}
            </span>
          )}
        </Advice>
        <Advice label={t('leadCard.siBehavior')}>{analysis.behavior}</Advice>
      </dl>

      <Section title={t('leadCard.siProfile')} className="border-t text-sm">
        <p>{analysis.psychology}</p>
        <p className="mt-1">{analysis.obstacle}</p>
      </Section>

      {sms && (
        <button
          type="button"
          title={t('app.copyContent')}
          onClick={() => void copySms()}
          className="rounded-lg bg-surface px-3 py-2.5 text-left inset-ring inset-ring-line transition hover:inset-ring-line-field"
        >
          <span className="caption mb-1 flex justify-between gap-2">
            {t('leadCard.siSms')}
            <Copy size={14} />
          </span>
          {sms}
        </button>
      )}
    </>
  )
}

function Advice({ label, children }: { label: string; children: ReactNode }) {
  if (!children) return null
  return (
    <div className="min-w-0">
      <dt className="caption">{label}</dt>
      <dd className="wrap-anywhere">{children}</dd>
    </div>
  )
}
