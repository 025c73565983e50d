import { BellRing } from 'lucide-react'
import { useEffect } from 'react'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { FloatingNotice } from '../banners/FloatingNotice'
import { showRemindedItem } from '../reminders/showRemindedItem'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

const shownMs = 30_000

function openDetails(root: Root) {
  root.setScheduledNowItem(null)
  if (root.scheduledNowItem) showRemindedItem(root, root.scheduledNowItem)
}

export default function ScheduledNow({ root }: BinderProps) {
  const { scheduledNowItem: item, setScheduledNowItem } = root
  const { t } = useText()
  const actions = useActions(root, { openDetails })

  useEffect(() => {
    const timer = setTimeout(() => setScheduledNowItem(null), shownMs)
    return () => clearTimeout(timer)
  }, [setScheduledNowItem])

  return (
    item && (
      <FloatingNotice
        at="top"
        icon={BellRing}
        tone="accent"
        title={t('app.scheduledNow')}
        closeLabel={t('kit.close')}
        onClose={() => setScheduledNowItem(null)}
        action={
          <Button variant="primary" onClick={actions.openDetails}>
            {t('sek.App.otworzSzczegoly')}
          </Button>
        }
      >
        <p className="font-medium text-text">{item.leadName}</p>
        <p>{meetingTypeLabel(item.topic, t)}</p>
      </FloatingNotice>
    )
  )
}
