import { Undo2, X } from 'lucide-react'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { UndoableAction } from '../state/useWindowState'

interface Props {
  action: UndoableAction
  onUndo: () => unknown
  onClose: () => void
}

export function UndoBar({ action, onUndo, onClose }: Props) {
  const { t } = useText()
  const prompt =
    action.type === 'voice_batch'
      ? t('quickCapture.undoBatchPrompt', { count: action.refs.length })
      : t('quickCapture.undoDeletePrompt', { count: action.ids.length })

  // Class `dark` gives the bar and its buttons the dark theme's colours in both themes.
  // It lies under the windows: on a phone their buttons stand where it does.
  return (
    <div
      role="status"
      className="dark fixed inset-x-3 bottom-[max(1.5rem,env(safe-area-inset-bottom))] z-header mx-auto flex w-fit animate-appear items-center gap-2 rounded-lg bg-raised py-2 pr-2 pl-4 text-sm text-text shadow-pop"
    >
      <p className="mr-2">{prompt}</p>
      <Button icon={Undo2} onClick={onUndo}>
        {t('quickCapture.undoButton')}
      </Button>
      <IconButton label={t('kit.close')} icon={X} onClick={onClose} />
    </div>
  )
}
