import { TriangleAlert } from 'lucide-react'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

interface Props {
  count: number
  onDelete: () => Promise<void>
  onClose: () => void
}

export function BulkDeleteDialog({ count, onDelete, onClose }: Props) {
  const { t } = useText('app')
  return (
    <Dialog
      size="sm"
      icon={TriangleAlert}
      title={t('bulkDeleteTitle')}
      submitLabel={t('bulkDeleteConfirm')}
      submitDanger
      cancelLabel={t('archiveCancel')}
      onSubmit={onDelete}
      onClose={onClose}
    >
      <p>
        {t('bulkDeleteWarning', { count })}
        <strong className="block font-semibold text-danger-text">{t('bulkDeleteIrreversible')}</strong>
      </p>
    </Dialog>
  )
}
