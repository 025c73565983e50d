import { BellRing } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import type { GlobalEvent } from '@/core/records/calendar'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { FloatingNotice } from './FloatingNotice'

/** A calendar reminder whose notification was tapped. */
export interface PushReminder {
  title: string
  body: string
  /** The general entry that it is about. It may come after the reminder. */
  eventId: string
}

interface Props {
  przypomnienie: PushReminder
  wpis?: Stored<GlobalEvent>
  onOtworzWpis: (wpis: Stored<GlobalEvent>) => void
  onZamknij: () => void
}

export function PushReminderBanner({ przypomnienie: { title, body }, wpis, onOtworzWpis, onZamknij }: Props) {
  const { t } = useText('pushReminder')
  return (
    <FloatingNotice
      icon={BellRing}
      tone="accent"
      title={t('title')}
      closeLabel={t('close')}
      onClose={onZamknij}
      action={
        wpis && (
          <Button variant="primary" block onClick={() => onOtworzWpis(wpis)}>
            {t('openEntry')}
          </Button>
        )
      }
    >
      {title && <p className="font-semibold text-text">{title}</p>}
      {body && <p className="whitespace-pre-line">{body}</p>}
    </FloatingNotice>
  )
}
