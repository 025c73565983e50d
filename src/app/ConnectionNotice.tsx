import { CloudOff } from 'lucide-react'
import { useText } from '@/ui/useText'

/** Covers nothing that can be pressed, and comes only after a while: a moment's break is not worth a word. */
export function ConnectionNotice() {
  const { t } = useText('sek.App')
  return (
    <div className="pointer-events-none fixed inset-x-3 bottom-[max(0.75rem,env(safe-area-inset-bottom))] z-header flex animate-appear justify-center [animation-delay:1500ms]">
      <p
        role="status"
        className="flex items-center gap-2 rounded-full border bg-raised px-3.5 py-1.5 text-sm text-soft shadow-md"
      >
        <CloudOff className="flex-none text-warning-text" />
        {t('brakPolaczenia')}
      </p>
    </div>
  )
}
