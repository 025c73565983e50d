import type { VoiceAction } from '@/core/ai/voiceCommands'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

interface Props {
  actions: readonly VoiceAction[]
  onYes: () => unknown
  onNo: () => void
}

/** The changes of a voice command that an undo could not take back. */
export function VoiceConfirmDialog({ actions, onYes, onNo }: Props) {
  const { t } = useText()

  return (
    <Dialog
      size="sm"
      title={t('quickCapture.confirmModalTitle')}
      onClose={onNo}
      onSubmit={onYes}
      submitLabel={t('common.yes')}
      cancelLabel={t('common.no')}
    >
      <ul className="space-y-2">
        {actions.map(({ __summary }, place) => (
          <li key={place} className="rounded-md bg-fill px-3 py-2 wrap-break-word">
            {__summary}
          </li>
        ))}
      </ul>
    </Dialog>
  )
}
