/*
 * Lays out a structure's month as summary tiles, a table of offices and a list of signals. The
 * tiles and the table draw on ranking and sumy, which come ready from S, and the CSV export
 * receives the same two values, so screen and file start from the same numbers. Nothing is kept in
 * state here: a click on a row, or an entry from the signals, passes an office's id to otworzBiuro
 * and the parent opens it.
 */
import { FileSpreadsheet, Trophy } from 'lucide-react'
import { kwotaZl, tekstProcentu, zmianaProcentowa } from '@/core/amounts/formatAmounts'
import {
  eksportujRankingBiurCsv,
  type SumyStruktury,
  type WierszRankinguBiura,
} from '@/reports/structure/structureRanking'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { type Column, Table } from '@/ui/Table'
import { useText } from '@/ui/useText'
import { ChangeText } from './ChangeText'
import { GoalProgress } from './GoalProgress'
import { OfficeName } from './OfficeName'
import { SygnalyBiur } from './SygnalyBiur'

interface Props {
  S: WynikiStruktury
  etykieta: string
  /**
   * Whether the shown month is the running one; it picks the wording of the comparison under the
   * first tile.
   */
  biezacy: boolean
  userOrgId: string | null
  otworzBiuro: (orgId: string) => void
}

/** The whole structure at a glance: its sums, its offices in order, and what needs attention. */
export function PrzegladBiur({ S, etykieta, biezacy, userOrgId, otworzBiuro }: Props) {
  const { t } = useText('strukturaDyrektor')
  // The offices arrive in their final order; the table neither sorts them nor works out places of
  // its own.
  const { ranking, sumy } = S
  return (
    <div className="flex flex-col gap-3">
      <Sums sumy={sumy} etykieta={etykieta} biezacy={biezacy} />
      <Card
        flush
        icon={Trophy}
        title={t('rankingTytul')}
        text={t('rankingOpis')}
        actions={
          <Button icon={FileSpreadsheet} onClick={() => eksportujRankingBiurCsv(ranking, sumy, etykieta)}>
            {t('eksport')}
          </Button>
        }
      >
        <Table
          label={t('rankingTytul')}
          columns={useColumns(sumy, userOrgId)}
          rows={ranking}
          rowKey={({ orgId }) => orgId}
          onRowClick={({ orgId }) => otworzBiuro(orgId)}
          empty={t('brakBiur')}
        />
      </Card>
      <SygnalyBiur sygnaly={S.sygnaly} wejdzDoBiura={otworzBiuro} />
    </div>
  )
}

/**
 * Draws the three tiles from sumy alone. A goal of null or 0 leaves out the unit, and a null
 * procentCelu leaves out the progress bar, so a structure without goals still shows its premium.
 */
function Sums({ sumy, etykieta, biezacy }: { sumy: SumyStruktury; etykieta: string; biezacy: boolean }) {
  const { t } = useText('strukturaDyrektor')
  // Both versions of the note take the same amount and change, so only the wording depends on
  // biezacy.
  const before = { kwota: kwotaZl(sumy.poprzednia), zmiana: zmianaProcentowa(sumy.zmianaProc) }
  return (
    <StatGroup>
      <StatTile
        label={t('skladkaStruktury', { miesiac: etykieta })}
        value={kwotaZl(sumy.skladka)}
        unit={sumy.cel ? t('zCelu', { cel: kwotaZl(sumy.cel) }) : undefined}
        note={biezacy ? t('porownanieDoDnia', before) : t('porownanieMiesiac', before)}
      >
        {sumy.procentCelu !== null && (
          <div className="text-sm">
            <p className="caption">{t('realizacjaCelu')}</p>
            <GoalProgress procent={sumy.procentCelu} />
          </div>
        )}
      </StatTile>
      <StatTile label={t('polisy')} value={sumy.polisy} note={t('polisyPoprzednio', { n: sumy.polisyPoprzednio })} />
      <StatTile label={t('aktywniAgenci')} value={`${sumy.aktywni}/${sumy.agenci}`} note={t('aktywniOpis')} />
    </StatGroup>
  )
}

/**
 * A hook, because it calls useText: it has to run on every render of PrzegladBiur, never behind a
 * condition. Cells read their row, while totals read sumy instead of adding up the column, since
 * shares and changes cannot be summed: offices at 50% and 100% of their goals do not make 150%.
 */
function useColumns(sumy: SumyStruktury, userOrgId: string | null): Column<WierszRankinguBiura>[] {
  const { t } = useText('strukturaDyrektor')
  return [
    {
      header: t('kolBiuro'),
      // The index starts at 0, so the first office reads "1.". The number is only the position in
      // ranking, so two offices with equal results still get different numbers.
      cell: ({ orgId, nazwa, blad }, place) => (
        <span className="flex gap-2">
          <span className="num text-muted">{place + 1}.</span>
          <OfficeName nazwa={nazwa} wlasne={orgId === userOrgId} blad={blad} />
        </span>
      ),
      total: t('razem'),
    },
    { header: t('kolSkladka'), align: 'right', cell: (row) => kwotaZl(row.skladka), total: kwotaZl(sumy.skladka) },
    { header: t('kolPolisy'), align: 'right', cell: (row) => row.polisy, total: sumy.polisy },
    { header: t('kolTelefony'), align: 'right', cell: (row) => row.telefony, total: sumy.telefony },
    { header: t('kolSpotkania'), align: 'right', cell: (row) => row.spotkania, total: sumy.spotkania },
    {
      header: t('kolCel'),
      // Passing cel as well puts the amount after the share. A null share shows the text for no
      // goal in the row, while the total shows a dash.
      cell: (row) => <GoalProgress procent={row.procentCelu} cel={row.cel} className="block min-w-28 py-1.5" />,
      total: sumy.procentCelu === null ? '—' : tekstProcentu(sumy.procentCelu),
    },
    {
      header: t('kolAgenci'),
      align: 'right',
      // Active agents out of all: 3 active among 8 reads 3/8. The total is written in the same
      // form.
      cell: (row) => `${row.aktywni}/${row.agenci}`,
      total: `${sumy.aktywni}/${sumy.agenci}`,
    },
    {
      header: t('kolTrend'),
      align: 'right',
      // A row compares the office with its own past; the total shows the change held in sumy, not
      // an average of the rows.
      cell: (row) => <ChangeText value={row.zmianaProc} />,
      total: <ChangeText value={sumy.zmianaProc} />,
    },
  ]
}
