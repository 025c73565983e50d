import { tekstProcentu } from '@/core/amounts/formatAmounts'
import { etykietaZrodla } from '@/core/leads/leadVocabulary'
import type { ZrodloLeadow } from '@/reports/team/teamResults'
import { Card } from '@/ui/Card'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'
import { tekstUlamka } from './panelTables'

const shownSources = 7
const fewestClients = 5

/** Of the sources with enough clients to tell; null while none of them has brought a sale. */
export function bestSource(sources: readonly ZrodloLeadow[]): ZrodloLeadow | null {
  const candidates = sources.filter(({ nazwa, klienci }) => klienci >= fewestClients && nazwa !== 'Bez źródła')
  const best = Math.max(0, ...candidates.map(({ skutecznosc }) => skutecznosc))
  return (best > 0 && candidates.find(({ skutecznosc }) => skutecznosc === best)) || null
}

/** Where the clients came from who bought within a year. */
export function SalesSources({ zrodla }: { zrodla: readonly ZrodloLeadow[] }) {
  const { t } = useText('sek.PanelZespolu')
  const sold = zrodla.filter(({ skladka }) => skladka > 0)
  const whole = sold.reduce((sum, { skladka }) => sum + skladka, 0)
  const best = bestSource(zrodla)

  return (
    <Card title={t('skadBierzeSieSprzedaz')}>
      {sold.length === 0 && <p className="text-sm text-muted">{t('brakSprzedazyZKlientow')}</p>}
      <ul className="flex flex-col gap-2.5 text-sm">
        {sold.slice(0, shownSources).map(({ nazwa, skladka, skutecznosc }) => {
          const share = (skladka / whole) * 100
          return (
            <li key={nazwa}>
              <p className="mb-1 flex justify-between gap-3">
                <span className="truncate font-medium">{etykietaZrodla(nazwa)}</span>
                <span className="num flex-none text-soft">
                  {t('skutecznosc', { a: tekstProcentu(share), b: tekstUlamka(skutecznosc) })}
                </span>
              </p>
              <Progress value={share} />
            </li>
          )
        })}
      </ul>
      {best && (
        <p className="mt-3 text-sm text-soft">
          {t('najlepszyZwrot')}
          <b>{etykietaZrodla(best.nazwa)}</b>
          {t('coKtoryKlientKupuje', { a: Math.max(1, Math.round(1 / best.skutecznosc)) })}
        </p>
      )}
    </Card>
  )
}
