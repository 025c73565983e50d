import { Undo2, X } from 'lucide-react'
import type { Translate } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Notice } from '@/ui/Notice'
import { useText } from '@/ui/useText'
import type { UndoableAction } from '../state/useWindowState'

interface Props {
  action: UndoableAction
  onUndo: () => unknown
  onClose: () => void
}

export function UndoBar({ action, onUndo, onClose }: Props) {
  const { t } = useText()

  // Class `dark` gives the bar and its buttons the dark theme's colours in both themes.
  return (
    <Notice>
      <div
        role="status"
        className="dark flex animate-appear items-center gap-2 rounded-lg bg-raised py-2 pr-2 pl-4 text-sm text-text shadow-pop"
      >
        <p className="mr-2 line-clamp-2 wrap-anywhere">{promptOf(action, t)}</p>
        <Button icon={Undo2} onClick={onUndo}>
          {t('quickCapture.undoButton')}
        </Button>
        <IconButton label={t('kit.close')} icon={X} onClick={onClose} />
      </div>
    </Notice>
  )
}

function promptOf(action: UndoableAction, t: Translate): string {
  switch (action.type) {
    case 'voice_batch':
      return t('quickCapture.undoBatchPrompt', { co: action.stored.map(({ name }) => name).join(' · ') })
    case 'bulk_delete':
      return t('quickCapture.undoDeletePrompt', { count: action.ids.length })
    case 'history_delete':
      return t('quickCapture.undoEntryPrompt')
    case 'removed':
      return action.told
    case 'label_delete':
      return t('quickCapture.undoLabelPrompt', { nazwa: action.label.name })
  }
}
