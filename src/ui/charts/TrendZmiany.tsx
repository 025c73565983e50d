import { TrendingDown, TrendingUp } from 'lucide-react'
import { Badge } from '../Badge'
import { useText } from '../useText'

interface Props {
  curr: number
  prev: number | null | undefined
  higherIsBetter?: boolean
  suffix?: string
  vsPrevLabel?: string
}

/** The change against the period before, in percent; nothing when there is none or nothing to compare with. */
export function TrendZmiany({ curr, prev, higherIsBetter = true, suffix = '', vsPrevLabel }: Props) {
  const { t } = useText('kit')
  if (!prev || Math.abs(curr - prev) < 0.01) return null
  const rose = curr > prev
  const percent = Math.abs(Math.round(((curr - prev) / prev) * 100))

  return (
    <Badge
      className="relative"
      tone={rose === higherIsBetter ? 'success' : 'danger'}
      icon={rose ? TrendingUp : TrendingDown}
    >
      <span className="sr-only">{rose ? '+' : '−'}</span>
      {`${percent}%${suffix} ${vsPrevLabel ?? t('vsPrevious')}`}
    </Badge>
  )
}
