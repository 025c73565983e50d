import { getFirstName } from '@/core/people/people'
import type { LeadMeeting } from '@/core/records/lead'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'

export function MissedTasks({ missed, clientName }: { missed: LeadMeeting[]; clientName: string | undefined }) {
  const { t } = useText('leadCard')
  if (missed.length === 0) return null
  const due = ({ date, time }: LeadMeeting) => (time ? `${date} ${t('siMissedAt')} ${time}` : date)

  return (
    <Banner tone="danger" title={t('siMissedTitle')}>
      {missed.length === 1 ? (
        <p>
          {t('siMissedOn')} <u>{missed[0].topic}</u> {t('siMissedWith')} {getFirstName(clientName)}{' '}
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
