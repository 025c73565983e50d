import { ConfirmModal } from '@/ui/ConfirmModal'
import { useText } from '@/ui/useText'

interface Props {
  onLeave: () => void
  onStay: () => void
}

/** Before what was changed on a client is lost. */
export function UnsavedClientQuestion({ onLeave, onStay }: Props) {
  const { t } = useText('portfolio')
  return (
    <ConfirmModal
      isOpen
      type="danger"
      title={t('unsavedTitle')}
      message={t('unsavedMsg')}
      confirmLabel={t('exitWithout')}
      cancelLabel={t('goBack')}
      onConfirm={onLeave}
      onCancel={onStay}
    />
  )
}
