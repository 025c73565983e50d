import { BellRing } from 'lucide-react'
import type { ReactNode } from 'react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { FloatingNotice } from '../banners/FloatingNotice'

interface Props {
  title: string
  onOpen: () => void
  onClose: () => void
  children: ReactNode
}

export function ReminderNotice({ title, onOpen, onClose, children }: Props) {
  const { t } = useText()
  return (
    <FloatingNotice
      icon={BellRing}
      tone="accent"
      title={title}
      closeLabel={t('kit.close')}
      onClose={onClose}
      action={
        <Button variant="primary" onClick={onOpen}>
          {t('sek.App.otworzSzczegoly')}
        </Button>
      }
    >
      {children}
    </FloatingNotice>
  )
}
