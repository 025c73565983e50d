import { ArrowLeft, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'

interface Props {
  title: ReactNode
  /** In the place of the way back to the list. */
  leading?: ReactNode
  onBack?: () => void
  onClose: () => void
  /** Buttons before the cross. */
  children?: ReactNode
}

export function MessengerHeader({ title, leading, onBack, onClose, children }: Props) {
  const { t } = useText('sek.Messenger')
  return (
    <header className="flex min-h-14 flex-none items-center gap-1 border-b px-2 py-1.5">
      {leading}
      {onBack && <IconButton label={t('wstecz')} icon={ArrowLeft} onClick={onBack} />}
      {typeof title === 'string' ? (
        <h2 className="min-w-0 flex-1 truncate px-1 text-md font-semibold">{title}</h2>
      ) : (
        <div className="min-w-0 flex-1">{title}</div>
      )}
      {children}
      <IconButton label={t('zamknij')} icon={X} onClick={onClose} />
    </header>
  )
}
