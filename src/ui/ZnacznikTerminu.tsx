import { daysBetweenIso } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { Badge } from './Badge'
import { useText } from './useText'

/** The days to a deadline (`YYYY-MM-DD`), counted from the UTC day. */
export function ZnacznikTerminu({ data }: { data: string | null | undefined }) {
  const { t } = useText('szkody')
  const days = daysBetweenIso(data, dzisIso())
  if (days === null) return null

  if (days < 0) return <Badge tone="danger">{t('poTerminieDni', { n: -days })}</Badge>
  if (days === 0) return <Badge tone="danger">{t('dzis')}</Badge>
  return <Badge tone={days <= 3 ? 'danger' : days <= 14 ? 'warning' : 'neutral'}>{t('zaDni', { n: days })}</Badge>
}
