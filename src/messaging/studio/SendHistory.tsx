import { useEffect, useState } from 'react'
import { ServerTime } from '@/core/database/documents'
import { mailQueueCollection } from '@/core/database/paths'
import type { MailQueueItem } from '@/core/records/messages'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { limitTo, orderBy, where } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { LoadFailed } from '@/ui/LoadFailed'
import { Table } from '@/ui/Table'
import { useLatest, useList } from '@/ui/useLive'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { abTestResults } from './recipients'

const shownMails = 50

/** Campaigns bear the server's time, the secretariat's letters a text. */
const kinds = { campaigns: new ServerTime(0), letters: '' }

function useNewest(uid: string, since: string | ServerTime) {
  return useList<MailQueueItem>(
    [mailQueueCollection],
    [where('agentId', '==', uid), where('createdAt', '>', since), orderBy('createdAt', 'desc'), limitTo(shownMails)],
  )
}

/** What has just been queued has no server time yet. */
const queuedAt = ({ createdAt }: MailQueueItem) => odczytajCzasMs(createdAt) ?? Infinity

/**
 * The newest mails of the agent's campaigns and those that the secretariat wrote in his name, and which of two subjects
 * was opened more.
 */
export function SendHistory({ uid }: { uid: string }) {
  const { t } = useText('emailStudio')
  const campaigns = useNewest(uid, kinds.campaigns)
  const letters = useNewest(uid, kinds.letters)
  const records = [...campaigns.records, ...letters.records]
    .toSorted((a, b) => queuedAt(b) - queuedAt(a))
    .slice(0, shownMails)
  const error = campaigns.error ?? letters.error
  if (error) return <LoadFailed title={t('sendHistoryTitle')} />
  if (records.length === 0) return null

  return (
    <>
      <VariantResults uid={uid} newest={campaigns.records} />
      <Card title={t('sendHistoryTitle')} flush>
        <Table
          label={t('sendHistoryTitle')}
          rows={records}
          rowKey={({ id }) => id}
          columns={[
            {
              header: t('tableRecipient'),
              cell: ({ to }) => <span className="wrap-anywhere">{to}</span>,
              width: '34%',
            },
            { header: t('tableStatus'), cell: (mail) => <Status {...mail} /> },
            { header: t('tableSentDate'), cell: (mail) => dataGodzinaPl(dateOf(mail)) || '—' },
            { header: t('tableOpened'), cell: ({ opened }) => t(opened ? 'openedYes' : 'openedNo') },
            {
              header: t('tableVariant'),
              cell: ({ template, subjectVariant }) => (template?.subjectB?.trim() ? subjectVariant || 'A' : '—'),
            },
          ]}
        />
      </Card>
    </>
  )
}

/** A planned mail has the day on which it was to go out. */
function dateOf({ sentAt, scheduledAt, createdAt }: MailQueueItem) {
  return sentAt || scheduledAt || createdAt
}

function Status({ status, hadNoMailServer, wasRestored, mayHaveLeft, notSentBecause }: MailQueueItem) {
  const { t } = useText('emailStudio')
  if (status === 'sent') return <Badge tone="success">{t('statusSent')}</Badge>
  if (wasRestored || mayHaveLeft)
    return (
      <Badge wraps tone="warning">
        {t(wasRestored ? 'statusRestored' : 'statusMayHaveLeft')}
      </Badge>
    )
  if (hadNoMailServer)
    return (
      <Badge wraps tone="danger">
        {t('statusNoMailServer')}
      </Badge>
    )
  if (notSentBecause)
    return (
      <Badge wraps tone="danger">
        {t(notSentBecause === 'accountOff' ? 'statusAccountOff' : 'statusOtherAdviser')}
      </Badge>
    )
  if (status === 'error') return <Badge tone="danger">{t('statusError')}</Badge>
  return <Badge tone="warning">{t('statusPending')}</Badge>
}

function VariantResults({ uid, newest }: { uid: string; newest: readonly MailQueueItem[] }) {
  const { t } = useText('emailStudio')
  const latest = useLatest()
  const [results, setResults] = useState<Awaited<ReturnType<typeof abTestResults>>>(null)
  // Most mails of a large campaign are sent and opened without a change to the newest.
  const now = useNow(10_000)
  useEffect(() => {
    latest(abTestResults(uid, newest)).then(setResults, () => {})
  }, [latest, uid, newest, now])
  if (!results) return null
  const best = Math.max(...results.map(({ rate }) => rate))
  return (
    <Card title={t('abResultsTitle')}>
      <div className="grid gap-3 sm:grid-cols-2">
        {results.map(({ variant, subject, sent, opened, rate }) => {
          const isBest = sent > 0 && rate === best
          return (
            <div key={variant} className={classes('rounded-lg bg-fill p-3 text-sm', isBest && 'ring-1 ring-success')}>
              <p className="flex items-center gap-2 font-semibold">
                {t('abVariantLabel', { variant })}
                {isBest && <Badge tone="success">{t('abWinnerBadge')}</Badge>}
              </p>
              <p className="wrap-anywhere">{subject || '—'}</p>
              <p className="text-muted">
                {t('abSentCount', { count: sent })} · {t('abOpenRate', { rate, opened })}
              </p>
            </div>
          )
        })}
      </div>
    </Card>
  )
}
