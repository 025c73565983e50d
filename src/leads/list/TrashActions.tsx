import { ArchiveRestore, Trash2 } from 'lucide-react'
import { Button } from '@/ui/Button'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'

interface Props {
  count: number
  onRestore: () => Promise<void>
  onDelete: () => void
}

export function TrashActions({ count: n, onRestore, onDelete }: Props) {
  const { t } = useText('kosz')
  const [busy, run] = useBusy()
  return (
    <>
      <Button compact icon={ArchiveRestore} busy={busy} onClick={() => run(onRestore)}>
        {busy ? t('przywracam') : t('przywrocIle', { n })}
      </Button>
      <Button variant="danger" compact icon={Trash2} onClick={onDelete}>
        {t('usunIle', { n })}
      </Button>
    </>
  )
}
