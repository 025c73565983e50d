import { Megaphone } from 'lucide-react'
import { announcementsCollection, dataPath, systemConfigPath } from '@/core/database/paths'
import type { SystemAnnouncement, SystemConfig } from '@/core/records/systemConfig'
import { formatDateTime } from '@/core/time/formatDates'
import { logSystemEvent } from '@/platform/addAuditEntry'
import { addDocument, db, limitTo, orderBy, runTransaction, serverTime, updateDocument } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { ListRow } from '@/ui/ListRow'
import { LoadFailed } from '@/ui/LoadFailed'
import { Segments } from '@/ui/Segments'
import { StoredFields } from '@/ui/StoredFields'
import { Switch } from '@/ui/Switch'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useDocument, useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { withToast } from '../adminCall'
import type { ConsoleProps } from './consoleProps'

const newsShown = 50

/** What everybody is told, and the lock that keeps everybody but the owners out. */
export function NewsSection({ user, requestConfirm }: Pick<ConsoleProps, 'user' | 'requestConfirm'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const { record: config, loading: isReading, error: lockFailure } = useDocument<SystemConfig>(systemConfigPath())
  const news = useList<SystemAnnouncement>(dataPath(announcementsCollection), [
    orderBy('createdAt', 'desc'),
    limitTo(newsShown),
  ])

  function lock(lockdown: boolean) {
    const run = () =>
      withToast(
        async () => {
          // Not in the queue: the owner would think everybody locked out already.
          await runTransaction(db, async (tx) => tx.set(systemConfigPath(), { lockdown }, { merge: true }))
          await logSystemEvent(
            'critical',
            'LOCKDOWN',
            lockdown ? 'Włączono blokadę systemu.' : 'Zdjęto blokadę systemu.',
          )
        },
        lockdown ? t('blokadaWlaczona') : t('blokadaZdjeta'),
      )
    if (lockdown) requestConfirm(t('blokadaPytanie'), run, 'danger')
    else void run()
  }

  return (
    <>
      <Card title={t('blokada')}>
        {lockFailure ? (
          <LoadFailed text={t('nieUdaloSieWczytac')} />
        ) : (
          <Switch
            label={t('blokadaSystemu')}
            hint={t('blokadaOpis')}
            disabled={isReading}
            checked={config?.lockdown === true}
            onChange={lock}
          />
        )}
      </Card>
      <NewAnnouncement author={user.email} />
      <Card flush title={t('ogloszenia')} count={news.records.length}>
        {news.error && <LoadFailed text={t('nieUdaloSieWczytac')} />}
        {!news.error && !news.loading && news.records.length === 0 && (
          <p className="px-4 pb-4 text-sm text-muted">{t('nieMaOgloszen')}</p>
        )}
        {news.records.map(({ id, title, body, active, createdAt, author }) => (
          <ListRow key={id} title={title} text={body}>
            <span className="caption">
              {formatDateTime(createdAt)} · {author}
            </span>
            {active === false ? (
              <Badge>{t('wycofane')}</Badge>
            ) : (
              <Button
                size="sm"
                onClick={() =>
                  withToast(
                    () => updateDocument(db, dataPath(announcementsCollection, id), { active: false }),
                    t('wycofano'),
                  )
                }
              >
                {t('wycofaj')}
              </Button>
            )}
          </ListRow>
        ))}
      </Card>
    </>
  )
}

const empty = { title: '', body: '', type: 'info' as SystemAnnouncement['type'] }

function NewAnnouncement({ author }: { author: string }) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [draft, setDraft] = useDraft(null, '', empty)
  const isReady = !!draft.title.trim() && !!draft.body.trim()

  async function publish() {
    const record = { ...draft, title: draft.title.trim(), body: draft.body.trim() }
    const run = () =>
      addDocument(db, dataPath(announcementsCollection), { ...record, author, active: true, createdAt: serverTime() })
    if (await withToast(run, t('opublikowano'))) setDraft(empty)
  }

  return (
    <Card title={t('noweOgloszenie')}>
      <StoredFields className="flex flex-col gap-3">
        <Segments
          label={t('rodzaj')}
          options={[
            { value: 'info', label: t('informacja') },
            { value: 'warning', label: t('ostrzezenie') },
            { value: 'update', label: t('aktualizacja') },
          ]}
          value={draft.type}
          onChange={(type) => setDraft({ ...draft, type })}
        />
        <Field label={t('tytul')}>
          <TextInput maxLength={120} value={draft.title} onChange={(title) => setDraft({ ...draft, title })} />
        </Field>
        <Field label={t('tresc')}>
          <Textarea autoGrow value={draft.body} onChange={(body) => setDraft({ ...draft, body })} />
        </Field>
        <Button className="self-start" variant="primary" icon={Megaphone} disabled={!isReady} onClick={publish}>
          {t('opublikuj')}
        </Button>
      </StoredFields>
    </Card>
  )
}
