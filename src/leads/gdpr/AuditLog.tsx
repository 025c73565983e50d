import { ScrollText } from 'lucide-react'
import { useState } from 'react'
import { formatDateTime } from '@/core/time/formatDates'
import { auditLogsCollection } from '@/core/database/paths'
import type { AuditLevel, AuditLogEntry } from '@/core/records/auditLogEntry'
import { limitTo, orderBy, where } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { Skeleton } from '@/ui/Skeleton'
import type { Tone } from '@/ui/tones'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { deletionActions, deletionsIn } from '../list/archiveLeads'
import { DeletedClients, type DeletedClientsProps } from './DeletedClients'

const entriesShown = 100
const levelTones: Record<AuditLevel, Tone> = { info: 'neutral', warning: 'warning', critical: 'danger' }

interface Props extends Omit<DeletedClientsProps, 'ids' | 'onClose'> {
  orgId: string
}

/** The office's journal. It leads to the clients who are deleted for good, whom no list shows any more. */
export function AuditLog({ orgId, ...ofClients }: Props) {
  const { t } = useText('sek.SettingsView')
  const [onlyDeletions, setOnlyDeletions] = useState(false)
  const [shown, setShown] = useState<readonly string[] | null>(null)
  const { records, loading, isComplete } = useList<AuditLogEntry>(
    [auditLogsCollection],
    [
      where('orgId', '==', orgId),
      ...(onlyDeletions ? [where('action', 'in', deletionActions)] : []),
      orderBy('timestamp', 'desc'),
      limitTo(entriesShown),
    ],
  )

  return (
    <Card
      flush
      icon={ScrollText}
      title={t('dziennikZdarzenBiura')}
      text={t('dziennikZdarzenOpis', { n: entriesShown })}
      actions={
        <Chip pressed={onlyDeletions} onClick={() => setOnlyDeletions(!onlyDeletions)}>
          {t('usunieciNaZawsze')}
        </Chip>
      }
    >
      {records.length > 0 ? (
        <ul aria-label={t('dziennikZdarzenBiura')} className="max-h-96 divide-y overflow-y-auto border-t">
          {records.map((entry) => (
            <Entry key={entry.id} entry={entry} onShow={setShown} />
          ))}
        </ul>
      ) : (
        <div className="border-t p-4 text-sm text-muted">
          {loading && <Skeleton />}
          {!loading && (isComplete ? t('dziennikJestPusty') : t('nieUdaloSieWczytacDziennika'))}
        </div>
      )}
      {shown && <DeletedClients {...ofClients} ids={shown} onClose={() => setShown(null)} />}
    </Card>
  )
}

function Entry({ entry, onShow }: { entry: AuditLogEntry; onShow: (ids: string[]) => void }) {
  const { t } = useText('sek.SettingsView')
  const { type, action, details, user, timestamp } = entry
  const deleted = deletionsIn(entry)
  return (
    <li className="flex items-center gap-3 px-4 py-2">
      <div className="min-w-0 flex-1">
        <p className="line-clamp-3 text-sm wrap-anywhere">{String(details)}</p>
        <p className="caption mt-0.5 flex flex-wrap items-center gap-x-2">
          <span className="num">{formatDateTime(timestamp)}</span>
          <span>{user}</span>
          <Badge tone={levelTones[type]}>{String(action)}</Badge>
        </p>
      </div>
      {deleted.length > 0 && (
        <Button size="sm" onClick={() => onShow(deleted)}>
          {t('klienciWpisu', { n: deleted.length })}
        </Button>
      )}
    </li>
  )
}
