import { kwotaZl } from '@/core/amounts/formatAmounts'
import { useText } from '@/ui/useText'

/** Below a total of premiums or goals: what of it stands in nobody's row, since whoever it belongs to has left. */
export function OfLeavers({ total, rows }: { total: number; rows: readonly number[] }) {
  const { t } = useText('sek.zespol')
  const kwota = Math.round(total - rows.reduce((sum, premium) => sum + premium, 0))
  return kwota > 0 && <span className="caption block">{t('odeszli', { kwota: kwotaZl(kwota) })}</span>
}
