import { TriangleAlert } from 'lucide-react'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

interface Props {
  count: number
  /** His office has a journal, from which its manager erases them. */
  inOffice: boolean
  /** The names of those whose claims are still open. */
  withOpenClaim: readonly string[]
  onDelete: () => Promise<void>
  onClose: () => void
}

export function BulkDeleteDialog({ count, inOffice, withOpenClaim, onDelete, onClose }: Props) {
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
      <p className="text-soft">{t(inOffice ? 'bulkDeleteDataStay' : 'bulkDeleteDataStayAlone')}</p>
      {withOpenClaim.length > 0 && (
        <Banner tone="warning">{t('bulkDeleteOpenClaims', { names: withOpenClaim.join(', ') })}</Banner>
      )}
    </Dialog>
  )
}
