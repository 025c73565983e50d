/*
 * Tabulates the accounts of each listed office, split into managers and everyone else. The rows
 * are worked out on each render from the people held in S, and both the card's text and the
 * table's total row add up those same rows, so the two agree.
 */
import { Users } from 'lucide-react'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Card } from '@/ui/Card'
import { Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { OfficeName } from './OfficeName'

interface Props {
  S: Pick<WynikiStruktury, 'listaBiur' | 'dane' | 'nazwaBiura'>
  userOrgId: string | null
}

/** How many accounts each office has. */
export function KontaStruktury({ S, userOrgId }: Props) {
  const { t } = useText('strukturaDyrektor')
  // An office without data still gets a row, with zeros, so the table covers the whole of
  // listaBiur; blad lets the name carry a badge that explains such zeros.
  const rows = S.listaBiur.map((orgId) => {
    const people = S.dane[orgId]?.ludzie ?? []
    const managers = people.filter(czyRolaMenadzera).length
    // Advisers are whoever czyRolaMenadzera does not accept, so the two groups add up to all: 7
    // people with 2 managers give 5 advisers.
    return { orgId, managers, advisers: people.length - managers, all: people.length, blad: !!S.dane[orgId]?.blad }
  })
  // Starts from 0, so a structure with no offices sums to 0.
  const sum = (key: 'managers' | 'advisers' | 'all') => rows.reduce((total, row) => total + row[key], 0)

  return (
    <Card flush icon={Users} title={t('kontaTytul')} text={`${sum('all')} ${t('kontRazem')}. ${t('kontaOpis')}`}>
      <Table
        label={t('kontaTytul')}
        rows={rows}
        rowKey={({ orgId }) => orgId}
        empty={t('brakBiur')}
        columns={[
          {
            header: t('kolBiuro'),
            cell: ({ orgId, blad }) => (
              <OfficeName nazwa={S.nazwaBiura(orgId)} wlasne={orgId === userOrgId} blad={blad} />
            ),
            total: t('razem'),
          },
          { header: t('kolMenadzerowie'), align: 'right', cell: (row) => row.managers, total: sum('managers') },
          { header: t('kolDoradcy'), align: 'right', cell: (row) => row.advisers, total: sum('advisers') },
          { header: t('kolRazem'), align: 'right', cell: (row) => row.all, total: sum('all') },
        ]}
      />
    </Card>
  )
}
