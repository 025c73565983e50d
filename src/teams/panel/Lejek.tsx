import { procentZaokraglony } from '@/reports/statistics'
import { useText } from '@/ui/useText'
import { nazwaEtapuLejka } from './panelTables'

interface Props {
  /** How many clients came at least as far as each stage. */
  lejek: readonly number[]
  kolor?: string
  /** Of the whole team. With it each stage has a mark, and says how many of the stage before have reached it. */
  srednia?: readonly number[]
}

/** From leads to policies. */
export function Lejek({ lejek, kolor = 'var(--color-accent)', srednia }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const all = lejek[0] || 1

  return (
    <dl className="flex flex-col gap-2 text-sm">
      {lejek.map((count, stage) => {
        const before = lejek[stage - 1]
        return (
          <div key={stage} className="flex items-center gap-2">
            <dt className="w-20 flex-none text-soft">{nazwaEtapuLejka(stage)}</dt>
            <dd aria-hidden className="relative h-4 min-w-0 flex-1">
              <div className="h-full overflow-hidden rounded-sm bg-fill">
                <div
                  className="h-full rounded-sm"
                  style={{ width: `${(count / all) * 100}%`, backgroundColor: kolor }}
                />
              </div>
              {!!srednia?.[0] && (
                <span
                  title={t('sredniaZespolu')}
                  className="absolute -inset-y-0.5 w-0.5 rounded-full bg-soft"
                  style={{ left: `${Math.min(100, (srednia[stage] / srednia[0]) * 100)}%` }}
                />
              )}
            </dd>
            <dd className="num w-9 text-right font-medium">{count}</dd>
            {srednia && (
              <dd className="num w-10 text-right text-muted">
                {before > 0 && `${procentZaokraglony(count, before)}%`}
              </dd>
            )}
          </div>
        )
      })}
    </dl>
  )
}
