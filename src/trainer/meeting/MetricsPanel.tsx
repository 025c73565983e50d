/*
 * Shows the agent the figures of a talk, each with its norm, an explanation and a colour for its
 * rating. The figures and ratings arrive worked out; a talk marked as too short gets a single
 * sentence in place of the list.
 */
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import type { MetrykiSpotkania, OcenaMetryki } from '../engine/meetingMetrics'

/**
 * Keyed by the rating type, so a rating added there does not compile until it has a look here. The
 * classes colour the border and the text that sets no colour of its own, which is the value.
 */
const looks: Record<OcenaMetryki, string> = {
  dobrze: 'border-success text-success-text',
  uwaga: 'border-warning text-warning-text',
  zle: 'border-danger text-danger-text',
}

export function MetricsPanel({ metrics }: { metrics: MetrykiSpotkania }) {
  const { t } = useText('sek.TrenerAI')
  return (
    <Card title={t('twojeLiczbyZTejRozmowy')} text={t('widziszJeTylkoTyNieTrafiaja')}>
      {metrics.zaKrotko ? (
        <p>{t('rozmowaZaKrotkaMin', { min: metrics.czasMin })}</p>
      ) : (
        <ul className="grid grid-cols-3 gap-3 narrow:grid-cols-1 @max-4xl/area:grid-cols-2">
          {metrics.pozycje.map(({ klucz, etykieta, wartosc, norma, ocena, objasnienie }) => (
            <li key={klucz} className={classes('border-l-3 pl-3', looks[ocena])}>
              <p className="text-sm text-muted">{etykieta}</p>
              <p className="font-semibold">{wartosc}</p>
              <p className="caption">
                {t('norma')} {norma}
              </p>
              <p className="mt-1 text-sm wrap-anywhere text-text">{objasnienie}</p>
            </li>
          ))}
        </ul>
      )}
    </Card>
  )
}
