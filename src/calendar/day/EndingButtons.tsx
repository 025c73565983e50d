import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import type { DayItemActions } from '@/core/time/dayItems'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { useText } from '@/ui/useText'

interface Props extends Pick<DayItemActions, 'onDone' | 'onRetry'> {
  className: string
  /** The screen's own way of deleting. */
  children?: ReactNode
}

/** The foot of an item's card. An item that is somebody else's to end has none. */
export function EndingButtons({ onDone, onRetry, className, children }: Props) {
  const { t } = useText('dashboard')
  if (!onDone) return null

  return (
    <div className={classes('flex items-center gap-1', className)} {...firstClickOnly}>
      <Button size="sm" icon={Check} onClick={onDone}>
        {t('done')}
      </Button>
      {onRetry && (
        <Button size="sm" variant="ghost" onClick={onRetry}>
          {t('retry')}
        </Button>
      )}
      {children}
    </div>
  )
}
