import { kwotaTysiace, kwotaZl, tekstProcentu } from '@/core/amounts/formatAmounts'
import { kolorAwatara } from '@/core/people/people'
import { pisownieTowarzystwa } from '@/core/policies/insurers'
import { isPolicyCategoryId, policyCategoryLabel } from '@/core/policies/policyCategories'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Card } from '@/ui/Card'
import { WykresSlupkowy } from '@/ui/charts/WykresSlupkowy'
import { Progress } from '@/ui/Progress'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { Lejek } from '../Lejek'
import { nazwaEtapuLejka, tekstUlamka } from '../panelTables'

interface Props {
  w: WynikOsoby
  wynik: WynikiZespolu
  etykietaMiesiaca: string
}

interface Drop {
  /** The stage that so many of the one before never reached. */
  stage: number
  share: number
}

const worthNaming = 0.5

/** Where most clients are lost; of equal losses the earlier. */
export function largestDrop(funnel: readonly number[]): Drop | null {
  let largest: Drop | null = null
  for (let stage = 1; stage < funnel.length; stage++) {
    if (funnel[stage - 1] === 0) continue
    const share = 1 - funnel[stage] / funnel[stage - 1]
    if (share >= worthNaming && share > (largest?.share ?? 0)) largest = { stage, share }
  }
  return largest
}

/** What the person sold, and how his leads become policies. */
export function ResultsTab({ w, wynik: { razem, etykietyTrendu }, etykietaMiesiaca }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const color = kolorAwatara(w.osoba.id)
  const drop = largestDrop(w.lejek)
  const byInsurer = [...w.towarzystwa.values()].map(
    ({ nazwy, skladka }) => [pisownieTowarzystwa(nazwy)[0], skladka] as const,
  )

  return (
    <>
      <StatGroup>
        <StatTile label={t('skladka')} value={kwotaZl(w.skladka)} />
        <StatTile label={t('prowizjaBiura')} value={w.prowizja === null ? '—' : kwotaZl(w.prowizja)} />
        <StatTile label={t('polisy')} value={w.polisy} />
        <StatTile label={t('sredniaPolisa')} value={w.polisy > 0 ? kwotaZl(w.sredniaPolisa) : '—'} />
      </StatGroup>
      <Card title={t('skladkaMiesiecznie')}>
        <WykresSlupkowy
          dane={w.trend}
          etykiety={etykietyTrendu}
          kolor="var(--color-fill-strong)"
          ostatni={color}
          format={kwotaTysiace}
        />
      </Card>
      <Card title={t('lejekNaTleSredniej')}>
        {w.lejek[0] === 0 ? (
          <p className="text-sm text-muted">{t('brakNowychKlientow')}</p>
        ) : (
          <Lejek lejek={w.lejek} kolor={color} srednia={razem.srednia.lejek} />
        )}
        <p className="mt-3 text-sm text-soft">
          {t('odLeadaDoPolisy')}
          <b>{tekstUlamka(w.skutecznosc)}</b>
          {t('zespolPionowaKreskaToSredniaZespolu', { a: tekstUlamka(razem.skutecznosc) })}
        </p>
        {drop && (
          <p className="mt-1 text-sm font-semibold text-warning-text">
            {t('najwiecejOdpada', {
              a: nazwaEtapuLejka(drop.stage - 1),
              b: nazwaEtapuLejka(drop.stage),
              c: tekstProcentu(drop.share * 100),
            })}
          </p>
        )}
      </Card>
      <div className="grid items-start gap-3 md:grid-cols-2">
        <Shares title={t('towarzystwa', { a: etykietaMiesiaca })} premiums={new Map(byInsurer)} tone="accent" />
        <Shares
          title={t('produkty', { a: etykietaMiesiaca })}
          premiums={w.produkty}
          tone="success"
          nameOf={productName}
        />
      </div>
    </>
  )
}

/** Policies name their product or only its category. */
function productName(key: string): string {
  return isPolicyCategoryId(key) ? policyCategoryLabel(key) : key
}

const shownShares = 6

interface SharesProps {
  title: string
  premiums: ReadonlyMap<string, number>
  tone: Tone
  nameOf?: (key: string) => string
}

function Shares({ title, premiums, tone, nameOf = String }: SharesProps) {
  const { t } = useText('sek.PanelZespolu')
  const whole = [...premiums.values()].reduce((sum, premium) => sum + premium, 0)
  const largest = [...premiums].sort(([, one], [, other]) => other - one).slice(0, shownShares)

  return (
    <Card title={title}>
      {whole === 0 ? (
        <p className="text-sm text-muted">{t('brakSprzedazyWOkresie')}</p>
      ) : (
        <ul className="flex flex-col gap-2.5 text-sm">
          {largest.map(([name, premium]) => (
            <li key={name}>
              <p className="mb-1 flex justify-between gap-3">
                <span className="truncate">{nameOf(name)}</span>
                <span className="num font-medium">{tekstProcentu((premium / whole) * 100)}</span>
              </p>
              <Progress value={(premium / whole) * 100} tone={tone} />
            </li>
          ))}
        </ul>
      )}
    </Card>
  )
}
