import { DoorOpen, Plus, RefreshCw } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import { officeName } from '@/core/people/officeName'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import { formatDateTime } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { askAdmin, withToast } from '../adminCall'
import { useAdminAnswer } from '../useAdminAnswer'
import type { ConsoleProps } from './consoleProps'

interface OfficeStats {
  orgId: string
  leads: number
  index: number
  konta: number
}

type Props = Pick<ConsoleProps, 'offices' | 'people' | 'onNewOffice' | 'onEnterGhostMode' | 'requestConfirm'>

export function OfficesSection({ offices, people, onNewOffice, onEnterGhostMode, requestConfirm }: Props) {
  const { t } = useText('sek.SuperAdminDashboard')
  const { answer, failure, ask } = useAdminAnswer<{ biura: OfficeStats[] }>('adminLeadStats')
  const stats = new Map(answer?.biura?.map((one) => [one.orgId, one]))

  const answerRequest = (orgId: string, zamknij: boolean) =>
    withToast(() => askAdmin('zamkniecieBiura', { orgId, zamknij }), t(zamknij ? 'biuroZamkniete' : 'prosbaOdrzucona'))

  function close(office: Stored<Organization>) {
    const n = people.filter(
      ({ orgId, email, isBlocked }) => orgId === office.id && !isBlocked && !isSuperAdminEmail(email),
    ).length
    const question = t('zamknijPytanie', { biuro: officeName(office), n })
    requestConfirm(question, () => answerRequest(office.id, true), 'danger')
  }

  const rows = offices.toSorted((a, b) => officeName(a).localeCompare(officeName(b)))
  return (
    <Card
      flush
      title={t('biura')}
      count={offices.length}
      actions={
        <>
          <Button icon={Plus} onClick={onNewOffice}>
            {t('noweBiuro')}
          </Button>
          <Button icon={RefreshCw} onClick={ask}>
            {t('policzPonownie')}
          </Button>
        </>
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
                  <div className="mt-1 flex flex-wrap items-center gap-2">
                    <Badge tone="danger">
                      {t('prosiOZamkniecie', {
                        kto: office.deletedBy ?? '',
                        kiedy: formatDateTime(office.deletionRequestedAt),
                      })}
                    </Badge>
                    <Button size="sm" variant="danger-quiet" onClick={() => close(office)}>
                      {t('zamknijBiuro')}
                    </Button>
                    <Button size="sm" onClick={() => answerRequest(office.id, false)}>
                      {t('odrzucProsbe')}
                    </Button>
                  </div>
                )}
                {office.status === 'closed' && <Badge>{t('zamkniete')}</Badge>}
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
