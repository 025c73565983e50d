import { kwotaZl, tekstProcentu } from '@/core/amounts/formatAmounts'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Card } from '@/ui/Card'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'

interface Props {
  wynik: WynikiZespolu
  cel: number | null
  etykietaMiesiaca: string
  /** Only for whoever may set goals. */
  onSetGoals?: () => void
}

/** The office's premium against its goal. */
export function PremiumCard({ wynik: { razem, biezacy }, cel, etykietaMiesiaca, onSetGoals }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const reached = cel && (razem.skladka / cel) * 100
  const { prognoza, zostaloDni } = razem.prognoza

  return (
    <Card title={t('skladkaZespolu', { a: etykietaMiesiaca })}>
      <div className="flex flex-wrap items-end justify-between gap-x-8 gap-y-3">
        <div className="min-w-0">
          <p className="figure">
            {kwotaZl(razem.skladka)}
            {cel && (
              <small className="text-base font-medium tracking-normal text-muted">
                {` ${t('zCelu', { a: kwotaZl(cel) })}`}
              </small>
            )}
          </p>
          <p className="mt-0.5 text-sm text-soft">
            {biezacy ? (
              <>
                {t('prognozaNaKoniecMiesiaca')}
                <b>{kwotaZl(prognoza)}</b>
                {t('zostaloDniRoboczych', {
                  a: cel ? t('celu', { a: tekstProcentu((prognoza / cel) * 100) }) : '',
                  b: zostaloDni,
                })}
              </>
            ) : (
              t('miesiacZamkniety')
            )}
          </p>
        </div>
        {reached !== null && (
          <p className="text-right narrow:text-left">
            <span className="caption block">{t('realizacjaCelu')}</span>
            <span className="figure">{tekstProcentu(reached)}</span>
          </p>
        )}
      </div>
      {reached !== null ? (
        <Progress
          thick
          className="mt-3"
          label={t('realizacjaCelu')}
          value={reached}
          color={kolorRealizacjiCelu(reached)}
        />
      ) : onSetGoals ? (
        <button type="button" className="link mt-2 text-left text-sm" onClick={onSetGoals}>
          {t('ustawCelBiuraAlboCeleAgentow')}
        </button>
      ) : (
        <p className="mt-2 text-sm text-muted">{t('menadzerNieUstawilCelu')}</p>
      )}
    </Card>
  )
}
