import { CalendarPlus, Link } from 'lucide-react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { formatDateTime } from '@/core/time/formatDates'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { CopyButton } from '@/ui/CopyButton'
import { LinkButton } from '@/ui/LinkButton'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { subscriptionLinks } from './calendarSync'
import type { CalendarSync } from './useCalendarSync'

interface Props {
  sync: CalendarSync
  requestConfirm: RequestConfirm
}

export function FeedSection(props: Props) {
  const { feed, push, busy, createLink } = props.sync
  const { t } = useText('calendarSync')
  // Without the server's answer a new link might end one that is in use.
  if (!feed) return null

  return (
    <section className="space-y-3">
      {push?.skonfigurowane && <h3 className="font-semibold">{t('linkSectionTitle')}</h3>}
      {feed.link ? (
        <Subscription {...props} link={feed.link} />
      ) : (
        <Button block size="lg" variant="primary" icon={Link} disabled={busy} onClick={createLink}>
          {busy ? t('creating') : t('create')}
        </Button>
      )}
    </section>
  )
}

function Subscription({ link, sync, requestConfirm }: Props & { link: string }) {
  const { t } = useText()
  const when = sync.feed?.ostatniOdczyt

  return (
    <>
      <div className="grid gap-2 @2xl/area:grid-cols-2">
        {subscriptionLinks(link).map(({ labelKey, href }) => (
          <LinkButton key={labelKey} external size="lg" icon={CalendarPlus} href={href}>
            {t(labelKey)}
          </LinkButton>
        ))}
      </div>
      <div className="flex gap-2">
        <TextInput
          readOnly
          className="min-w-0 flex-1"
          aria-label={t('calendarSync.linkSectionTitle')}
          value={link}
          onFocus={({ target }) => target.select()}
        />
        <CopyButton size="lg" text={link}>
          {t('calendarSync.copy')}
        </CopyButton>
      </div>
      <p className="caption">
        {t('calendarSync.manualHint')} {t('calendarSync.refreshInfo')}
      </p>
      <p className="text-sm text-soft">
        {when ? t('calendarSync.lastFetch', { when: formatDateTime(when) }) : t('calendarSync.neverFetched')}
      </p>
      <Banner tone="warning">{t('calendarSync.privateWarning')}</Banner>
      <fieldset disabled={sync.busy} className="flex flex-wrap gap-2">
        <Button onClick={() => requestConfirm(t('calendarSync.regenerateConfirm'), sync.createLink)}>
          {t('calendarSync.regenerate')}
        </Button>
        <Button
          variant="danger-quiet"
          onClick={() => requestConfirm(t('calendarSync.revokeConfirm'), sync.revokeLink, 'danger')}
        >
          {t('calendarSync.revoke')}
        </Button>
      </fieldset>
      <p className="caption">{t('calendarSync.removeHint')}</p>
    </>
  )
}
