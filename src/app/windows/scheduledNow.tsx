import { useEffect } from 'react'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { useText } from '@/ui/useText'
import { ReminderNotice } from '../reminders/ReminderNotice'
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
      <ReminderNotice
        title={t('app.scheduledNow')}
        onOpen={actions.openDetails}
        onClose={() => setScheduledNowItem(null)}
      >
        <p className="font-medium text-text">{item.leadName}</p>
        <p>{(item.isGlobalEvent && item.notes) || meetingTypeLabel(item.topic, t)}</p>
      </ReminderNotice>
    )
  )
}
