import { Trash2 } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'

interface Props {
  label: string
  isBusy: boolean
  onDelete: () => unknown
}

/** Asks in its own place: one press deletes nothing. */
export function DeleteButton({ label, isBusy, onDelete }: Props) {
  const { t } = useText('sek.RecurringPanel')
  const [isAsking, setAsking] = useState(false)
  if (!isAsking) return <IconButton label={label} icon={Trash2} disabled={isBusy} onClick={() => setAsking(true)} />
  return (
    <>
      <Button variant="danger" busy={isBusy} onClick={onDelete}>
        {t('takUsun')}
      </Button>
      <Button variant="ghost" disabled={isBusy} onClick={() => setAsking(false)}>
        {t('zostaw')}
      </Button>
    </>
  )
}
