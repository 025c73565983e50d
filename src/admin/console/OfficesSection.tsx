import { DoorOpen, RefreshCw } from 'lucide-react'
import { officeName } from '@/core/people/officeName'
import { formatDateTime } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { useAdminAnswer } from '../useAdminAnswer'
import type { ConsoleProps } from './consoleProps'

interface OfficeStats {
  orgId: string
  leads: number
  index: number
  konta: number
}

export function OfficesSection({ offices, onEnterGhostMode }: Pick<ConsoleProps, 'offices' | 'onEnterGhostMode'>) {
  const { t } = useText('sek.SuperAdminDashboard')
  const { answer, failure, ask } = useAdminAnswer<{ biura: OfficeStats[] }>('adminLeadStats')
  const stats = new Map(answer?.biura?.map((one) => [one.orgId, one]))

  const rows = offices.toSorted((a, b) => officeName(a).localeCompare(officeName(b)))
  return (
    <Card
      flush
      title={t('biura')}
      count={offices.length}
      actions={
        <Button icon={RefreshCw} onClick={ask}>
          {t('policzPonownie')}
        </Button>
      }
    >
      {failure && <LoadFailed text={failure} onRetry={ask} />}
      <Table
        label={t('biura')}
        rows={rows}
        rowKey={({ id }) => id}
        empty={t('nieMaBiur')}
        columns={[
          {
            header: t('biuro'),
            cell: (office) => (
              <div className="py-1.5">
                <p className="font-medium">{officeName(office)}</p>
                <p className="caption wrap-anywhere">{office.id}</p>
                {office.status === 'deletion_requested' && (
                  <Badge tone="danger">
                    {t('prosiOZamkniecie', {
                      kto: office.deletedBy ?? '',
                      kiedy: formatDateTime(office.deletionRequestedAt),
                    })}
                  </Badge>
                )}
              </div>
            ),
          },
          { header: t('wlasciciel'), cell: ({ ownerEmail }) => ownerEmail || '—' },
          { header: t('konta'), align: 'right', cell: ({ id }) => stats.get(id)?.konta ?? '…' },
          {
            header: t('klienci'),
            align: 'right',
            cell({ id }) {
              const one = stats.get(id)
              if (!one) return '…'
              const missing = one.leads - one.index
              return (
                <span className="inline-flex flex-wrap items-center justify-end gap-x-2">
                  {one.leads}
                  {missing > 0 && <Badge tone="warning">{t('brakujeWIndeksie', { n: missing })}</Badge>}
                </span>
              )
            },
          },
          {
            header: '',
            align: 'right',
            cell: ({ id }) => (
              <IconButton idle icon={DoorOpen} label={t('wejdzDoBiura')} onClick={() => void onEnterGhostMode(id)} />
            ),
          },
        ]}
      />
    </Card>
  )
}
