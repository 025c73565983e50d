import { Pencil } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'

export function EditButton({ onEdit }: { onEdit?: () => void }) {
  const { t } = useText()
  return onEdit && <IconButton size="sm" idle icon={Pencil} label={t('common.edit')} onClick={onEdit} />
}
