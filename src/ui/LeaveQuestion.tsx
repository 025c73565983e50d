import { ConfirmModal } from './ConfirmModal'
import { useText } from './useText'

interface Props {
  onLeave: () => void
  onStay: () => void
}

/** Asked before a part of the screen goes in which something is typed. */
export function LeaveQuestion({ onLeave, onStay }: Props) {
  const { t } = useText('kit')
  return (
    <ConfirmModal
      isOpen
      type="danger"
      message={t('leaveQuestion')}
      confirmLabel={t('leave')}
      cancelLabel={t('keepEditing')}
      onConfirm={onLeave}
      onCancel={onStay}
    />
  )
}
