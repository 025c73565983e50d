import { Archive } from 'lucide-react'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

interface Props {
  onArchive: () => Promise<void>
  onClose: () => void
}

export function ArchiveDialog({ onArchive, onClose }: Props) {
  const { t } = useText()
  return (
    <Dialog
      size="sm"
      icon={Archive}
      title={t('app.archiveTitle')}
      submitLabel={t('app.archiveConfirm')}
      cancelLabel={t('sek.App.anuluj2')}
      onSubmit={onArchive}
      onClose={onClose}
    >
      <p>{t('sek.App.daneKlientaZostanaPrzeniesioneDoSekcji')}</p>
    </Dialog>
  )
}
