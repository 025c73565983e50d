/*
 * Shows how many clients a person has, how many wait for a first contact, and which policies are
 * about to end. All of it is read from w; the tab neither counts contacts nor stores anything, and
 * a click on a policy hands its leadId to navigateToLead.
 */
import { kwotaZl } from '@/core/amounts/formatAmounts'
import { dataPl } from '@/core/time/formatDates'
import type { WynikOsoby } from '@/reports/team/personResults'
import { Card } from '@/ui/Card'
import { Dot } from '@/ui/Dot'
import { ListRow } from '@/ui/ListRow'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'

interface Props {
  w: WynikOsoby
  /**
   * Optional; without it a click on a policy has no effect.
   */
  navigateToLead?: (leadId: string) => void
}

/**
 * Four waiting clients leave the tile neutral, five turn it to danger. plakietkiAgenta writes its
 * own 5 for the matching badge, so change both to keep them in step.
 */
const manyWaiting = 5

/** The person's clients, and which of their policies end soon. */
export function PortfolioTab({ w, navigateToLead }: Props) {
  const { t } = useText('sek.PanelZespolu')
  // The list supplies the tile's number as well as the rows. The line explaining the red dot
  // depends on w.odnBezKontaktu instead, so that count has to agree with the bezKontaktu marks of
  // the rows.
  const { odnowienia, czekaNaKontakt } = w

  return (
    <>
      <StatGroup>
        <StatTile label={t('klientowPodpis')} value={w.klienci} />
        <StatTile label={t('odnowienW30Dni')} value={odnowienia.length} />
        <StatTile
          label={t('nowychCzekaNaKontakt')}
          value={czekaNaKontakt}
          tone={czekaNaKontakt >= manyWaiting ? 'danger' : 'neutral'}
        />
      </StatGroup>
      <Card flush={odnowienia.length > 0} title={t('polisyKonczaceSie')}>
        {odnowienia.length === 0 && <p className="text-sm text-muted">{t('brakPolisKonczacychSie')}</p>}
        {odnowienia.map(({ leadId, klient, koniec, skladka, towarzystwo, bezKontaktu }, place) => (
          <ListRow
            key={place}
            leading={<Dot tone={bezKontaktu ? 'danger' : 'success'} />}
            title={klient || t('klient')}
            text={towarzystwo}
            onClick={() => navigateToLead?.(leadId)}
          >
            <span className="num flex-none text-right text-sm">
              {skladka > 0 && <b className="block">{kwotaZl(skladka)}</b>}
              <span className="text-muted">{`${t('do2')} ${dataPl(koniec)}`}</span>
            </span>
          </ListRow>
        ))}
        {w.odnBezKontaktu > 0 && <p className="border-t px-4 py-2.5 text-sm text-danger-text">{t('czerwonaKropka')}</p>}
      </Card>
      {w.bezKontaktu30 > 0 && (
        <p className="text-sm text-soft">
          {t('klienciWTokuBezKontaktu')}
          <b>{w.bezKontaktu30}</b>.
        </p>
      )}
    </>
  )
}
