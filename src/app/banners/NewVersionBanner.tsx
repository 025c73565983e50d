import { RefreshCw } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { FloatingNotice } from './FloatingNotice'

export function NewVersionBanner({ version }: { version: string | null }) {
  const { t } = useText('newVersion')
  const [putOff, setPutOff] = useState<string | null>(null)
  if (!version || version === putOff) return null

  return (
    <FloatingNotice
      icon={RefreshCw}
      tone="accent"
      title={t('title')}
      closeLabel={t('later')}
      onClose={() => setPutOff(version)}
      action={
        <Button variant="primary" onClick={() => location.reload()}>
          {t('refresh')}
        </Button>
      }
    >
      {t('text', { version })}
    </FloatingNotice>
  )
}
