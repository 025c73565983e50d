/*
 * Shows four registers, newest entries first: the audit log, its critical entries alone, support
 * visits and sign-ins. `JournalSection` keeps the chosen register and office, turns the office
 * into query constraints and draws the one list that was chosen. Each list reads its collection
 * through `useList` and hands the result to `Records`, which handles loading, failure and
 * emptiness in the same way for all. `AuditTable` is also exported, for callers that bring their
 * own constraints.
 */
import { useState } from 'react'
import type { Constraint } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { auditLogsCollection, loginHistoryCollection, supportAccessLogCollection } from '@/core/database/paths'
import type { AuditLevel, AuditLogEntry } from '@/core/records/auditLogEntry'
import type { LoginHistoryEntry, SupportAccessLogEntry } from '@/core/records/user'
import { formatDateTime } from '@/core/time/formatDates'
import { warsawDateInDays } from '@/core/time/today'
import { limitTo, orderBy, where } from '@/platform/database'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { LoadFailed } from '@/ui/LoadFailed'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { type Column, Table } from '@/ui/Table'
import type { Tone } from '@/ui/tones'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import type { ConsoleProps } from './consoleProps'

/**
 * The limit applies after the conditions of a query, so choosing an office gives up to 200 entries
 * of that office, not its share of the 200 newest overall.
 */
const entriesShown = 200
/**
 * Typed by `AuditLevel`, so a level added there does not compile until it has a tone here.
 */
const levelTones: Record<AuditLevel, Tone> = { info: 'neutral', warning: 'warning', critical: 'danger' }

type Register = 'dziennik' | 'alarmy' | 'wejscia' | 'logowania'

/** What happened in one office, or in all of them. */
export function JournalSection({ offices, people }: Pick<ConsoleProps, 'offices' | 'people'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const [register, setRegister] = useState<Register>('dziennik')
  // An empty string stands for all offices and adds no condition to the queries.
  const [orgId, setOrgId] = useState('')
  const ofOffice = orgId ? [where('orgId', '==', orgId)] : []

  // Support visits are not narrowed by office, so the choice is hidden for them; `orgId` is kept
  // and applies again in the next register. `dziennik` and `alarmy` share one `AuditTable`, and
  // moving between them only changes its query.
  return (
    <Card
      flush
      title={t('dziennikTytul')}
      actions={
        <>
          <Segments
            label={t('dziennikTytul')}
            options={[
              { value: 'dziennik', label: t('dziennik') },
              { value: 'alarmy', label: t('alarmy') },
              { value: 'wejscia', label: t('wejsciaWsparcia') },
              { value: 'logowania', label: t('logowania') },
            ]}
            value={register}
            onChange={setRegister}
          />
          {register !== 'wejscia' && (
            <Select
              size="md"
              className="w-52"
              label={t('biuro')}
              options={[
                { value: '', label: t('wszystkieBiura') },
                ...offices.map((office) => ({ value: office.id, label: officeName(office) })),
              ]}
              value={orgId}
              onChange={setOrgId}
            />
          )}
        </>
      }
    >
      {(register === 'dziennik' || register === 'alarmy') && (
        <AuditTable constraints={ofOffice} onlyCritical={register === 'alarmy'} />
      )}
      {register === 'wejscia' && <SupportVisits people={people} />}
      {register === 'logowania' && <SignIns constraints={ofOffice} />}
    </Card>
  )
}

export function AuditTable({
  constraints,
  onlyCritical,
}: {
  /**
   * Conditions only: the order and the limit are added below.
   */
  constraints: readonly Constraint[]
  onlyCritical?: boolean
}) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Filtered by the query and not afterwards, so a critical entry is found even when more than 200
  // ordinary ones came after it.
  const critical = onlyCritical ? [where('type', '==', 'critical')] : []
  const list = useList<AuditLogEntry>(
    [auditLogsCollection],
    [...constraints, ...critical, orderBy('timestamp', 'desc'), limitTo(entriesShown)],
  )
  // `String` makes text of whatever was stored, because React throws when it is given a plain
  // object to draw.
  return (
    <Records
      {...list}
      columns={[
        { header: t('kiedy'), cell: ({ timestamp }) => <span className="num">{formatDateTime(timestamp)}</span> },
        { header: t('kto'), cell: ({ user }) => <span className="wrap-anywhere">{String(user)}</span> },
        { header: t('co'), cell: ({ action, type }) => <Badge tone={levelTones[type]}>{String(action)}</Badge> },
        { header: t('opis'), cell: ({ details }) => <span className="wrap-anywhere">{String(details)}</span> },
      ]}
    />
  )
}

function SupportVisits({ people }: Pick<ConsoleProps, 'people'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Falls back to the uid when the account is not among `people`, so that the visit still says
  // whom it concerned.
  const visited = (uid: string) => people.find((person) => person.uid === uid)?.email ?? uid
  const newest = [orderBy('startedAt', 'desc'), limitTo(entriesShown)]
  const list = useList<SupportAccessLogEntry>([supportAccessLogCollection], newest)
  return (
    <Records
      {...list}
      columns={[
        { header: t('kiedy'), cell: ({ startedAt }) => <span className="num">{formatDateTime(startedAt)}</span> },
        { header: t('kto'), cell: ({ supporterEmail }) => supporterEmail },
        {
          header: t('czyjeKonto'),
          cell: ({ targetUid }) => <span className="wrap-anywhere">{visited(targetUid)}</span>,
        },
        {
          header: t('co'),
          // Anything other than `EXIT` is shown as an entry.
          cell: ({ event }) =>
            event === 'EXIT' ? <Badge>{t('wyjscie')}</Badge> : <Badge tone="warning">{t('wejscie')}</Badge>,
        },
      ]}
    />
  )
}

function SignIns({ constraints }: { constraints: readonly Constraint[] }) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Sign-ins are bounded by age as well as by number: those of the last 30 days, and no more than
  // `entriesShown` of them.
  const lately = where('timestamp', '>=', warsawDateInDays(-30))
  const list = useList<LoginHistoryEntry>(
    [loginHistoryCollection],
    [...constraints, lately, orderBy('timestamp', 'desc'), limitTo(entriesShown)],
  )
  // Every type but `logout` reads as a sign-in.
  return (
    <Records
      {...list}
      columns={[
        { header: t('kiedy'), cell: ({ timestamp }) => <span className="num">{formatDateTime(timestamp)}</span> },
        { header: t('kto'), cell: ({ email }) => email },
        { header: t('co'), cell: ({ type }) => (type === 'logout' ? t('wylogowanie') : t('logowanie')) },
      ]}
    />
  )
}

/**
 * `records`, `loading` and `error` are named as in the result of `useList`, so a list can spread
 * it here and add just its columns.
 */
interface RecordsProps<Row> {
  records: readonly Row[]
  loading: boolean
  error: Error | null
  columns: readonly Column<Row>[]
}

/**
 * Rows need a string `id`, which serves as the key of the table.
 */
function Records<Row extends { id: string }>({ records, loading, error, columns }: RecordsProps<Row>) {
  const { t } = useText('sek.SuperAdminDashboard')
  // Checked before the table is drawn, as a failed load would otherwise look like an empty
  // register.
  if (error) return <LoadFailed text={t('nieUdaloSieWczytac')} />
  return <Table loading={loading} rows={records} rowKey={({ id }) => id} columns={columns} empty={t('pusto')} />
}
