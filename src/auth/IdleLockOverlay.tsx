import { Clock } from 'lucide-react'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'
import { Cover } from './lock/Cover'

/** The lock itself lifts this veil at any click or key. */
export function IdleLockOverlay() {
  const { t } = useText('lock')

  function handleKey(event: KeyboardEvent) {
    // The key that wakes the app types nothing and closes no window.
    event.preventDefault()
  }

  return (
    <Cover label={t('idleTitle')} onKey={handleKey} className="bg-veil backdrop-blur-lg">
      <div className="flex animate-appear flex-col items-center rounded-xl bg-raised px-8 py-6 shadow-dialog">
        <IconTile icon={Clock} large />
        <h1 className="mt-3 text-md font-semibold">{t('idleTitle')}</h1>
        <p className="text-muted">{t('idleSubtitle')}</p>
      </div>
    </Cover>
  )
}
