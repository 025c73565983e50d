import { RefreshCw } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { DetailLevel } from '@/core/records/calendarSharing'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { Loading } from '@/ui/Loading'
import { RadioGroup } from '@/ui/RadioGroup'
import { useText } from '@/ui/useText'
import { forgetConsentResult, readConsentResult } from './calendarSync'
import { FeedSection } from './FeedSection'
import { PushSection } from './PushSection'
import { useCalendarSync } from './useCalendarSync'

interface Props {
  requestConfirm: RequestConfirm
  onClose: () => void
}

const consentResultKeys = new Map([
  ['ok', 'calendarSync.googleResultOk'],
  ['anulowano', 'calendarSync.googleResultCancelled'],
  ['brak_zgody', 'calendarSync.googleResultNoConsent'],
])

/** Shows the person's calendar in his own calendar program: by a subscription link, or pushed into his account. */
export function CalendarSyncModal({ requestConfirm, onClose }: Props) {
  const { t, language } = useText()
  const sync = useCalendarSync(language)
  const [consentResult] = useState(readConsentResult)
  useEffect(() => forgetConsentResult(), [])

  function chooseLevel(level: DetailLevel) {
    if (level === 'pelne') requestConfirm(t('calendarSync.fullConfirm'), () => sync.chooseLevel(level), 'danger')
    else void sync.chooseLevel(level)
  }

  return (
    <Dialog
      title={t('calendarSync.title')}
      icon={RefreshCw}
      dirty={false}
      onClose={onClose}
      footer={
        sync.hasFailed ? (
          <Banner tone="danger" className="w-full">
            {t('calendarSync.error')}
          </Banner>
        ) : undefined
      }
    >
      <p className="text-soft">
        {t('calendarSync.intro')} {t('calendarSync.oneWay')}
      </p>
      {sync.isLoading ? (
        <Loading />
      ) : (
        <>
          {consentResult && (
            <Banner tone={consentResult === 'ok' ? 'success' : 'warning'}>
              {t(consentResultKeys.get(consentResult) ?? 'calendarSync.googleResultError')}
            </Banner>
          )}
          {sync.push?.skonfigurowane && <PushSection push={sync.push} sync={sync} requestConfirm={requestConfirm} />}
          <RadioGroup
            label={t('calendarSync.detailsLabel')}
            options={[
              { value: 'skrot', label: t('calendarSync.detailsShort'), hint: t('calendarSync.detailsShortDesc') },
              { value: 'pelne', label: t('calendarSync.detailsFull'), hint: t('calendarSync.detailsFullDesc') },
            ]}
            value={sync.szczegoly}
            disabled={sync.busy}
            onChange={chooseLevel}
          />
          <FeedSection sync={sync} requestConfirm={requestConfirm} />
        </>
      )}
    </Dialog>
  )
}
