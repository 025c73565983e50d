import { Check, RefreshCw } from 'lucide-react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { formatDateTime } from '@/core/time/formatDates'
import type { PushState } from '@/core/records/calendarSharing'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { isPushActive } from './calendarSync'
import type { CalendarSync } from './useCalendarSync'

interface Props {
  push: PushState
  sync: CalendarSync
  requestConfirm: RequestConfirm
}

export function PushSection(props: Props) {
  const { push, sync } = props
  const { t } = useText('calendarSync')

  return (
    <section className="space-y-3 border-y py-4">
      <div>
        <h3 className="font-semibold">{t('googleTitle')}</h3>
        <p className="caption">{t('googleDesc')}</p>
      </div>
      {push.polaczone ? (
        <Connection {...props} />
      ) : (
        <>
          <Button block size="lg" disabled={sync.busy} onClick={sync.connect}>
            {t('googleConnect')}
          </Button>
          <p className="caption">{t('googleUnverifiedHint')}</p>
        </>
      )}
    </section>
  )
}

function Connection({ push, sync, requestConfirm }: Props) {
  const { t } = useText('calendarSync')
  const isActive = isPushActive(push)
  const when = push.ostatniaSynchronizacja

  return (
    <>
      {isActive ? (
        <Banner tone="success" title={t('googleConnected', { email: push.googleEmail ?? '' })}>
          {when && t('googleLastSync', { when: formatDateTime(when) })}
        </Banner>
      ) : (
        <Banner tone="warning">
          {push.status === 'kalendarz_usuniety' ? t('googleCalendarDeleted') : t('googleReconnectNeeded')}
        </Banner>
      )}
      <fieldset disabled={sync.busy} className="flex flex-wrap gap-2">
        {isActive ? (
          <Button icon={sync.isJustSynced ? Check : RefreshCw} onClick={sync.syncNow}>
            {sync.isJustSynced ? t('googleSynced') : t('googleSyncNow')}
          </Button>
        ) : (
          <Button onClick={sync.connect}>{t('googleReconnect')}</Button>
        )}
        <Button
          variant="danger-quiet"
          onClick={() => requestConfirm(t('googleDisconnectConfirm'), sync.disconnect, 'danger')}
        >
          {t('googleDisconnect')}
        </Button>
      </fieldset>
      {isActive && <p className="caption">{t('googleDuplicateHint')}</p>}
    </>
  )
}
