import { kwotaZl, tekstProcentu } from '@/core/amounts/formatAmounts'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'

interface Props {
  /** How much of the goal is reached. */
  procent: number | null
  cel?: number | null
  className?: string
}

/** A share of a goal in words and as a bar. */
export function GoalProgress({ procent, cel, className }: Props) {
  const { t } = useText('strukturaDyrektor')
  if (procent === null) return <span className="text-muted">{t('brakCelu')}</span>
  return (
    <span className={className}>
      <span className="num">
        {tekstProcentu(procent)}
        {cel ? <span className="text-muted"> / {kwotaZl(cel)}</span> : null}
      </span>
      <Progress className="mt-1" value={procent} color={kolorRealizacjiCelu(procent)} />
    </span>
  )
}
