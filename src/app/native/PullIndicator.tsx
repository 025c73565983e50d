import { RefreshCw } from 'lucide-react'
import type { RefObject } from 'react'
import { useText } from '@/ui/useText'
import { reloadDistance, usePullToRefresh } from './usePullToRefresh'

const tallestPx = 100

/** The strip that opens above the area while it is pulled down. */
export function PullIndicator({ area }: { area: RefObject<HTMLElement | null> }) {
  const { t } = useText('sek.App')
  const distance = usePullToRefresh(area)
  if (distance === 0) return null
  const reloads = distance > reloadDistance

  return (
    <div
      style={{ height: Math.min(distance, tallestPx) }}
      className="flex flex-none flex-col items-center justify-center gap-1 overflow-hidden bg-fill text-xs font-medium text-accent-text"
    >
      <RefreshCw
        size={20}
        className={reloads ? 'animate-bounce' : ''}
        style={{ rotate: `${reloads ? 0 : 2 * distance}deg` }}
      />
      {reloads && t('puscAbyOdswiezyc')}
    </div>
  )
}
