import { Handshake, Plus } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import { formatKwotyZl } from '@/core/amounts/formatAmounts'
import { dzisIso } from '@/core/time/today'
import { saveFile } from '@/platform/saveFile'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { EmptyState } from '@/ui/EmptyState'
import { Segments } from '@/ui/Segments'
import { Select } from '@/ui/Select'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { Table } from '@/ui/Table'
import { useNow } from '@/ui/useNow'
import { csvWyplat, listaWyplat, sortujWyplaty } from './figures/payouts'
import {
  agenciPolecajacych,
  filtrujPoAgencie,
  type Okres,
  type Polecajacy,
  rankingPolecajacych,
  type Statystyki,
  statystykiBiur,
  statystykiPolecen,
  type WierszBiura,
  type WierszRankingu,
  zakresOkresu,
} from './figures/referralStatistics'
import { ListaNaliczen } from './ListaNaliczen'
import type { NazwaAgenta } from './SzczegolyPolecajacego'
import type { DanePolecajacych } from './useDanePolecajacych'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

export type TrybPolecajacych = 'agent' | 'menadzer' | 'dyrektor'

export interface PrzegladProps {
  tryb: TrybPolecajacych
  /** In his own view, where he is now. */
  biuroAgenta?: string
  dane: DanePolecajacych
  orgNazwa?: (orgId: string) => string
  biura?: readonly { orgId: string; nazwa: string }[]
  nazwaAgenta?: NazwaAgenta
  onDodaj?: () => void
  onOtworzPolecajacego: (referrer: Polecajacy) => void
  zablokowanyNowyPolecajacy?: boolean
  odswiezPoZmianie: () => void
  dodatki?: ReactNode
}

const percent = (konwersja: number | null) => (konwersja === null ? '—' : `${konwersja}%`)

/** What the referrers of an agent, an office or a structure bring in, and what they are owed. */
export function PrzegladPolecajacych(props: PrzegladProps) {
  const { tryb, dane, orgNazwa, nazwaAgenta, onDodaj, zablokowanyNowyPolecajacy, dodatki } = props
  const { T, statusNal } = useEtykietyPolecajacych()
  const [okres, setOkres] = useState<Okres>('biezacy')
  const [agentUid, setAgentUid] = useState('')
  const { odMs, doMs } = zakresOkresu(okres, useNow().getTime())
  const { polecajacy, polecenia } = dane
  const period = useMemo(() => ({ odMs, doMs }), [odMs, doMs])
  const agents = useMemo(() => agenciPolecajacych(polecajacy), [polecajacy])
  const scope = useMemo(
    () => filtrujPoAgencie({ polecajacy, polecenia }, tryb === 'agent' ? '' : agentUid),
    [polecajacy, polecenia, tryb, agentUid],
  )
  const figures = useMemo(() => statystykiPolecen({ ...scope, ...period }), [scope, period])

  function exportCsv() {
    const csv = csvWyplat(listaWyplat(scope), T, (status) => statusNal(status).label)
    saveFile(`polecajacy_rozliczenia_${dzisIso()}.csv`, csv, 'text/csv;charset=utf-8')
  }

  const addButton = onDodaj && (
    <Button variant="primary" icon={Plus} disabled={zablokowanyNowyPolecajacy} onClick={onDodaj}>
      {T('dodajPolecajacego')}
    </Button>
  )
  const isEmpty = polecajacy.length === 0 && !dane.laduje

  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <Segments
          label={T('okres')}
          options={[
            { value: 'biezacy', label: T('okresBiezacy') },
            { value: 'poprzedni', label: T('okresPoprzedni') },
            { value: 'wszystko', label: T('okresWszystko') },
          ]}
          value={okres}
          onChange={setOkres}
        />
        {tryb !== 'agent' && agents.length > 1 && (
          <Select
            label={T('filtrAgent')}
            size="md"
            className="w-60"
            options={[
              { value: '', label: T('wszyscyAgenci') },
              ...agents.map(({ uid, email, liczba }) => ({
                value: uid,
                label: `${nazwaAgenta?.({ agentUid: uid, agentEmail: email }) || email} (${liczba})`,
              })),
            ]}
            value={agentUid}
            onChange={setAgentUid}
          />
        )}
        <div className="flex flex-wrap gap-2 @2xl/area:ml-auto">
          {addButton}
          <Button onClick={exportCsv}>{T('eksportCsv')}</Button>
        </div>
      </div>

      {dane.blad && <Banner tone="danger">{T('bladWczytania')}</Banner>}
      {dane.bledneBiura.length > 0 && (
        <Banner tone="danger">
          {T('bladneBiura', { biura: dane.bledneBiura.map((id) => orgNazwa?.(id) || id).join(', ') })}
        </Banner>
      )}
      <Tiles figures={figures} />

      {isEmpty && !dane.blad && dane.bledneBiura.length === 0 ? (
        <EmptyState
          icon={Handshake}
          title={T(tryb === 'agent' ? 'pustoAgentTytul' : 'pustoInnyTytul')}
          text={T({ agent: 'pustoAgentOpis', menadzer: 'pustoMenadzerOpis', dyrektor: 'pustoDyrektorOpis' }[tryb])}
          action={addButton}
        />
      ) : (
        <>
          <Payouts {...props} key={agentUid} scope={scope} waiting={figures.doZatwierdzenia} />
          <Offices {...props} period={period} />
          <Ranking {...props} rows={rankingPolecajacych({ ...scope, ...period, orgNazwa })} />
        </>
      )}
      {dodatki}
    </div>
  )
}

function Tiles({ figures }: { figures: Statystyki }) {
  const { T } = useEtykietyPolecajacych()
  const { znane, sprzedane, polecenia, doZatwierdzenia } = figures
  return (
    <StatGroup>
      <StatTile
        label={T('kafelAktywni')}
        value={figures.polecajacyAktywni}
        note={T('kafelAktywniOpis', { n: figures.polecajacyRazem })}
      />
      <StatTile
        label={T('kafelPolecenia')}
        value={polecenia}
        note={znane > 0 ? T('kafelPoleceniaZnane', { n: znane }) : T('kafelPoleceniaOpis')}
      />
      <StatTile
        label={T('kafelKonwersja')}
        value={percent(figures.konwersja)}
        note={T('kafelKonwersjaOpis', { a: sprzedane, b: polecenia })}
      />
      <StatTile
        label={T('kafelSkladka')}
        value={formatKwotyZl(figures.skladka)}
        note={
          figures.sprzedazeZWczesniejszych > 0
            ? T('kafelSkladkaWczesniejsze', { n: figures.sprzedazeWOkresie, w: figures.sprzedazeZWczesniejszych })
            : T('kafelSkladkaOpis', { n: figures.sprzedazeWOkresie })
        }
      />
      <StatTile
        label={T('kafelDoWyplaty')}
        tone="accent"
        value={formatKwotyZl(figures.doWyplaty)}
        note={doZatwierdzenia > 0 ? T('kafelDoZatwierdzenia', { n: doZatwierdzenia }) : T('kafelDoWyplatyOpis')}
      />
    </StatGroup>
  )
}

function Offices({ tryb, dane, biura = [], period }: PrzegladProps & { period: ReturnType<typeof zakresOkresu> }) {
  const { T } = useEtykietyPolecajacych()
  if (tryb !== 'dyrektor' || biura.length < 2) return null
  const { wiersze } = statystykiBiur({
    biura: biura.map(({ orgId, nazwa }) => ({
      orgId,
      nazwa,
      blad: dane.bledneBiura.includes(orgId),
      polecajacy: dane.polecajacy.filter((referrer) => referrer.orgId === orgId),
      polecenia: dane.polecenia.filter((referral) => referral.orgId === orgId),
    })),
    ...period,
  })
  return (
    <Card title={T('biuraTytul')} flush>
      <Table<WierszBiura>
        label={T('biuraTytul')}
        rows={wiersze}
        rowKey={({ orgId }) => orgId}
        columns={[
          {
            header: T('biuro'),
            cell: ({ nazwa, blad }) => (
              <>
                {nazwa} {blad && <Badge tone="danger">{T('brakDanych')}</Badge>}
              </>
            ),
          },
          { header: T('polecajacy'), align: 'right', cell: (row) => row.polecajacyAktywni },
          { header: T('rankPolecenia'), align: 'right', cell: (row) => row.polecenia },
          { header: T('rankKonwersja'), align: 'right', cell: (row) => percent(row.konwersja) },
          { header: T('rankSkladka'), align: 'right', cell: (row) => formatKwotyZl(row.skladka) },
          { header: T('rankDoWyplaty'), align: 'right', cell: (row) => formatKwotyZl(row.doWyplaty) },
        ]}
      />
    </Card>
  )
}

function Ranking({ tryb, nazwaAgenta, onOtworzPolecajacego, rows }: PrzegladProps & { rows: WierszRankingu[] }) {
  const { T, statusPol } = useEtykietyPolecajacych()
  const secondLine = ({ polecajacy, biuro }: WierszRankingu) =>
    tryb !== 'agent' && nazwaAgenta
      ? [nazwaAgenta(polecajacy), tryb === 'dyrektor' && biuro].filter(Boolean).join(' · ')
      : ''
  return (
    <Card title={T(tryb === 'dyrektor' ? 'rankingStruktura' : 'ranking')} text={T('rankingOpis')} flush>
      <Table
        label={T('ranking')}
        rows={rows}
        rowKey={({ id }) => id}
        onRowClick={({ polecajacy }) => onOtworzPolecajacego(polecajacy)}
        empty={T('brakWynikowFiltra')}
        columns={[
          {
            header: T('polecajacy'),
            cell: (row) => (
              <span className="flex items-center gap-2.5 py-1">
                <Badge tone={row.miejsce === 1 && row.sprzedane > 0 ? 'success' : 'neutral'}>{row.miejsce}</Badge>
                <span className="min-w-0">
                  <b className="font-semibold">{row.nazwa}</b>{' '}
                  {row.polecajacy.status && row.polecajacy.status !== 'aktywny' && (
                    <Badge tone={statusPol(row.polecajacy.status).tone}>{statusPol(row.polecajacy.status).label}</Badge>
                  )}
                  <span className="caption block font-normal empty:hidden">{secondLine(row)}</span>
                </span>
              </span>
            ),
          },
          { header: T('rankPolecenia'), align: 'right', cell: (row) => row.polecenia },
          { header: T('rankSprzedane'), align: 'right', cell: (row) => row.sprzedane },
          { header: T('rankKonwersja'), align: 'right', cell: (row) => percent(row.konwersja) },
          { header: T('rankSkladka'), align: 'right', cell: (row) => formatKwotyZl(row.skladka) },
          {
            header: T('rankDoWyplaty'),
            align: 'right',
            cell: (row) => (row.doWyplaty > 0 ? formatKwotyZl(row.doWyplaty) : null),
          },
        ]}
      />
    </Card>
  )
}

const statusFilters = ['do_zatwierdzenia', 'do_wyplaty', 'wyplacone']

interface PayoutProps extends PrzegladProps {
  scope: ReturnType<typeof filtrujPoAgencie>
  waiting: number
}

function Payouts({ tryb, biuroAgenta, odswiezPoZmianie, scope, waiting }: PayoutProps) {
  const { T, statusNal } = useEtykietyPolecajacych()
  const [filtrStatus, setFiltrStatus] = useState('')
  return (
    <Card
      title={T('rozliczenia')}
      badge={waiting > 0 && <Badge tone="warning">{T('czekaNaDecyzje', { n: waiting })}</Badge>}
    >
      <ChipGroup
        className="mb-2"
        options={[
          { value: '', label: T('wszystkie') },
          ...statusFilters.map((value) => ({ value, label: statusNal(value).label })),
        ]}
        value={filtrStatus}
        onChange={setFiltrStatus}
      />
      <ListaNaliczen
        key={filtrStatus}
        wiersze={sortujWyplaty(listaWyplat(scope))}
        filtrStatus={filtrStatus}
        naRaz={8}
        tylkoOdczyt={tryb === 'dyrektor'}
        biuroAgenta={biuroAgenta}
        odswiezPoZmianie={odswiezPoZmianie}
      />
    </Card>
  )
}
