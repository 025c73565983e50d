import { Copy } from 'lucide-react'
import { useState } from 'react'
import { statusLabel } from '@/core/leads/leadVocabulary'
import type { Lead } from '@/core/records/lead'
import { ConfirmModal } from '@/ui/ConfirmModal'
import { useText } from '@/ui/useText'
import { RowNotice } from './RowNotice'

const linkLook = 'font-semibold underline underline-offset-3 narrow:py-2'

interface Props {
  id?: string
  duplicate: Pick<Lead, 'name' | 'status'>
  onCompare: () => unknown
  onMute?: () => unknown
}

export function DuplicateAlert({ id, duplicate: { name = '', status }, onCompare, onMute }: Props) {
  const { t } = useText('app')
  const [isAsking, setIsAsking] = useState(false)

  function mute() {
    setIsAsking(false)
    onMute?.()
  }

  return (
    <RowNotice id={id} icon={Copy} isGrave>
      {t('duplicateAlert', { name, status: statusLabel(status) })}
      <button type="button" className={linkLook} onClick={onCompare}>
        {t('compareNow')}
      </button>
      {onMute && (
        <button type="button" className={linkLook} title={t('muteDuplicateTooltip')} onClick={() => setIsAsking(true)}>
          {t('muteDuplicateAlert')}
        </button>
      )}
      <ConfirmModal
        isOpen={isAsking}
        type="danger"
        message={t('muteDuplicateConfirm', { name })}
        confirmLabel={t('muteDuplicateAlert')}
        onConfirm={mute}
        onCancel={() => setIsAsking(false)}
      />
    </RowNotice>
  )
}
