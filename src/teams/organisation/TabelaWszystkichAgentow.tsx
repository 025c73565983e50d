import { useMemo, useState } from 'react'
import { kwotaZl } from '@/core/amounts/formatAmounts'
import { nazwaLubEmail } from '@/core/people/people'
import { roleLabel } from '@/core/people/roles'
import { OfLeavers } from '@/reports/OfLeavers'
import type { SumyStruktury } from '@/reports/structure/structureRanking'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { type Column, Table, type TableSort } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { Awatar } from '../panel/Awatar'
import { GoalProgress } from '../structure/GoalProgress'
import { type AgentRow, agentRows, shownAgents } from './agentRows'

interface Props {
  S: WynikiStruktury
  etykieta: string
  biezacy: boolean
  wybierz: (orgId: string, agent?: string) => void
  userOrgId: string | null
}

/** Everybody of all offices. */
export function TabelaWszystkichAgentow({ S, etykieta, biezacy, wybierz, userOrgId }: Props) {
  const { t } = useText('sek.PanelDyrektora')
  const { t: shared } = useText('strukturaDyrektor')
  const [orgId, setOrgId] = useState('')
  const [search, setSearch] = useState('')
  const [sort, setSort] = useState<TableSort>({ key: 'skladka', descending: true })
  const { listaBiur, wyniki, nazwaBiura } = S
  const rows = useMemo(() => agentRows({ listaBiur, wyniki, nazwaBiura }), [listaBiur, wyniki, nazwaBiura])
  const shown = useMemo(() => shownAgents(rows, { orgId, search, sort }), [rows, orgId, search, sort])
  const isFiltered = orgId !== '' || search.trim() !== ''

  return (
    <Card flush title={t('agenciTytul', { n: rows.length })} text={t('agenciOpis', { miesiac: etykieta })}>
      <div className="flex flex-wrap items-center gap-2 px-4 pb-3">
        <SearchInput
          className="min-w-0 flex-1 basis-60"
          placeholder={t('szukajAgenta')}
          value={search}
          onChange={setSearch}
        />
        <Select
          size="md"
          className="w-56 narrow:w-full"
          label={shared('kolBiuro')}
          options={[
            { value: '', label: t('wszystkieBiura') },
            ...listaBiur.map((id) => ({ value: id, label: nazwaBiura(id) })),
          ]}
          value={orgId}
          onChange={setOrgId}
        />
        <span className="caption">{t('pokazano', { n: shown.length })}</span>
      </div>
      <Table
        label={t('zakladkaAgenci')}
        columns={useColumns(shown, isFiltered ? null : S.sumy, biezacy, userOrgId)}
        rows={shown}
        rowKey={(row) => `${row.orgId} ${row.osoba.id}`}
        onRowClick={(row) => wybierz(row.orgId, row.osoba.id)}
        sort={sort}
        onSort={(key) => setSort({ key, descending: sort.key === key ? !sort.descending : true })}
        empty={t('brakAgentow')}
      />
    </Card>
  )
}

function useColumns(
  shown: readonly AgentRow[],
  /** The sums of all offices; null while only some of their people are shown. */
  all: SumyStruktury | null,
  biezacy: boolean,
  userOrgId: string | null,
): Column<AgentRow>[] {
  const { t } = useText('sek.PanelDyrektora')
  const { t: shared } = useText('strukturaDyrektor')
  const { t: panel } = useText('sek.PanelZespolu')
  const { t: full } = useText()
  const sum = (of: (row: AgentRow) => number) => shown.reduce((total, row) => total + of(row), 0)
  const activity = (calls: number, meetings: number) =>
    `${calls} ${panel('telSkrot')} · ${meetings} ${panel('spotkSkrot')}`
  const forecast = (amount: number) => (biezacy ? kwotaZl(amount) : '—')

  return [
    {
      header: t('kolAgent'),
      sortKey: 'imie',
      cell: ({ osoba }) => (
        <span className="flex items-center gap-2.5 py-1.5">
          <Awatar osoba={osoba} />
          <span className="min-w-0">
            <span className="block font-medium">{nazwaLubEmail(osoba)}</span>
            <span className="caption">{roleLabel(osoba.role)}</span>
            {osoba.isBlocked && <Badge tone="danger">{full('userMgmt.switchedOff')}</Badge>}
          </span>
        </span>
      ),
      total: all ? (
        <>
          {t('sumaFirmy')}
          <OfLeavers total={all.skladka} rows={shown.map(({ skladka }) => skladka)} />
        </>
      ) : (
        t('razemPokazani')
      ),
    },
    {
      header: shared('kolBiuro'),
      sortKey: 'biuro',
      cell: ({ orgId, biuro }) => (
        <span className="inline-flex flex-wrap items-center gap-x-2">
          {biuro}
          {orgId === userOrgId && <Badge tone="accent">{t('twoje')}</Badge>}
        </span>
      ),
      total: '',
    },
    {
      header: t('kolCelMiesiaca'),
      sortKey: 'cel',
      cell: ({ cel, skladka }) => (
        <GoalProgress procent={cel ? (skladka / cel) * 100 : null} cel={cel} className="block min-w-28" />
      ),
      total: '',
    },
    {
      header: shared('kolSkladka'),
      sortKey: 'skladka',
      align: 'right',
      cell: ({ skladka }) => kwotaZl(skladka),
      total: kwotaZl(all?.skladka ?? sum(({ skladka }) => skladka)),
    },
    {
      header: t('prognoza'),
      sortKey: 'prognoza',
      align: 'right',
      cell: ({ prognoza }) => forecast(prognoza),
      total: forecast(all?.prognoza ?? sum(({ prognoza }) => prognoza)),
    },
    {
      header: shared('kolPolisy'),
      sortKey: 'polisy',
      align: 'right',
      cell: ({ polisy }) => polisy,
      total: all?.polisy ?? sum(({ polisy }) => polisy),
    },
    {
      header: t('kolAktywnosc'),
      sortKey: 'tel',
      cell: ({ telefony, spotkania }) => activity(telefony, spotkania),
      total: activity(
        all?.telefony ?? sum(({ telefony }) => telefony),
        all?.spotkania ?? sum(({ spotkania }) => spotkania),
      ),
    },
    {
      header: t('kolPortfel'),
      sortKey: 'klienci',
      align: 'right',
      cell: ({ klienci }) => `${klienci}${panel('klientow')}`,
      total: `${sum(({ klienci }) => klienci)}${panel('klientow')}`,
    },
    {
      header: t('kolOdnowienia'),
      sortKey: 'odn',
      cell: ({ odnowienia, odnBezKontaktu }) => (
        <>
          {panel('ileW30Dni', { n: odnowienia.length })}
          {odnBezKontaktu > 0 && (
            <span className="block text-sm text-danger-text">{panel('bezKontaktu', { a: odnBezKontaktu })}</span>
          )}
        </>
      ),
      total: sum(({ odnowienia }) => odnowienia.length),
    },
  ]
}
