import { getFirstName } from '@/core/people'
import type { LoadedLead } from '@/core/records/lead'
import { Banner } from '@/ui/Banner'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { missedTasks } from './taskRules'

export function MissedTasks({ lead }: { lead: LoadedLead }) {
  const { t } = useText('leadCard')
  const missed = missedTasks(lead, useNow(60_000))
  if (missed.length === 0) return null
  const due = ({ date, time }: (typeof missed)[number]) => (time ? `${date} ${t('siMissedAt')} ${time}` : date)

  return (
    <Banner tone="danger" title={t('siMissedTitle')}>
      {missed.length === 1 ? (
        <p>
          {t('siMissedOn')} <u>{missed[0].topic}</u> {t('siMissedWith')} {getFirstName(lead.name)}{' '}
          <span className="whitespace-nowrap">{due(missed[0])}</span> {t('siMissedSuffix')}
        </p>
      ) : (
        <>
          <ul>
            {missed.map((task) => (
              <li key={task.id}>
                • {task.topic} — {due(task)}
              </li>
            ))}
          </ul>
          <p className="mt-1 font-medium">
            {missed.length} {t('siMissedMany')}
          </p>
        </>
      )}
    </Banner>
  )
}
