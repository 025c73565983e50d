/*
 * Shows the audit journal of the user's own office as a scrolling list in a card. Entries come
 * through useList, narrowed to the office and capped in number, and each one becomes a row with
 * its details, time, user and a coloured action badge. While no entries have arrived, the card
 * shows a skeleton, then either an empty or a failure message. The panel is tied to the runsOffice
 * condition.
 */
import { ScrollText } from 'lucide-react'
import { formatDateTime } from '@/core/time/formatDates'
import { auditLogsCollection } from '@/core/database/paths'
import type { AuditLevel, AuditLogEntry } from '@/core/records/auditLogEntry'
import { limitTo, orderBy, where } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { Skeleton } from '@/ui/Skeleton'
import type { Tone } from '@/ui/tones'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { runsOffice, type SettingsPanel, type SettingsProps } from '../../settingsPanel'

/**
 * Used both as the query limit and as the number in the card's description, so the two can't drift
 * apart.
 */
const entriesShown = 100
/**
 * Typed by AuditLevel, so a new level without a tone fails to compile.
 */
const levelTones: Record<AuditLevel, Tone> = { info: 'neutral', warning: 'warning', critical: 'danger' }

function AuditLog({ userOrgId }: SettingsProps) {
  const { t } = useText('sek.SettingsView')
  // Sorting by timestamp, newest first, decides what the limit cuts: of 250 entries the latest 100
  // stay. With no records and loading over, isComplete tells an empty journal from one that
  // couldn't be read.
  const { records, loading, isComplete } = useList<AuditLogEntry>(
    [auditLogsCollection],
    [where('orgId', '==', userOrgId), orderBy('timestamp', 'desc'), limitTo(entriesShown)],
  )

  return (
    <Card
      flush
      icon={ScrollText}
      title={t('dziennikZdarzenBiura')}
      text={t('dziennikZdarzenOpis', { n: entriesShown })}
    >
      {records.length > 0 ? (
        <ul aria-label={t('dziennikZdarzenBiura')} className="max-h-96 divide-y overflow-y-auto border-t">
          {records.map(({ id, type, action, details, user, timestamp }) => (
            <li key={id} className="px-4 py-2">
              <p className="text-sm wrap-anywhere">{String(details)}</p>
              <p className="caption mt-0.5 flex flex-wrap items-center gap-x-2">
                <span className="num">{formatDateTime(timestamp)}</span>
                <span>{user}</span>
                <Badge tone={levelTones[type]}>{String(action)}</Badge>
              </p>
            </li>
          ))}
        </ul>
      ) : (
        <div className="border-t p-4 text-sm text-muted">
          {loading && <Skeleton />}
          {!loading && (isComplete ? t('dziennikJestPusty') : t('nieUdaloSieWczytacDziennika'))}
        </div>
      )}
    </Card>
  )
}

export default { order: 120, when: runsOffice, Panel: AuditLog } satisfies SettingsPanel
