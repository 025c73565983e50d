import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import { onMissingCode, reloadIfReachable } from '@/platform/missingCode'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { FloatingNotice } from './FloatingNotice'

/** Offers a reload once some code could not be fetched, as soon as a reload can help. It never makes one unasked. */
export function MissingCodeNotice({ isOnline }: { isOnline: boolean }) {
  const { t } = useText('newVersion')
  const [isDue, setIsDue] = useState(false)
  useEffect(() => onMissingCode(() => setIsDue(true)), [])
  if (!isDue || !isOnline) return null

  return (
    <FloatingNotice
      icon={RefreshCw}
      tone="warning"
      title={t('missingTitle')}
      closeLabel={t('later')}
      onClose={() => setIsDue(false)}
      action={<Button onClick={reloadIfReachable}>{t('refresh')}</Button>}
    >
      {t('missingText')}
    </FloatingNotice>
  )
}
