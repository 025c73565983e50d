import { BarChart3, FileSpreadsheet } from 'lucide-react'
import { type ReactNode, useMemo, useState } from 'react'
import { kwotaTysiace, kwotaZl, tekstProcentu } from '@/core/amounts/formatAmounts'
import { dateFormat } from '@/core/texts/intlFormats'
import { nazwaLubEmail } from '@/core/people/people'
import { roleLabel } from '@/core/people/roles'
import { intlLocale } from '@/core/texts/text'
import { polishPlural } from '@/core/texts/textTools'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { OfLeavers } from '@/reports/OfLeavers'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { SumaZespolu, WynikiZespolu } from '@/reports/team/teamResults'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { chartColor, kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { MiniWykres } from '@/ui/charts/MiniWykres'
import { classes } from '@/ui/classes'
import { Progress } from '@/ui/Progress'
import { type Column, Table, type TableSort } from '@/ui/Table'
import { softTones, toneColor } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { type MoreBadges, plakietkiAgenta } from './agentBadges'
import { Awatar } from './Awatar'
import { HeatGrid } from './HeatGrid'
import { kluczeSortowaniaZespolu, skrotyDniRoboczych, tekstUlamka } from './panelTables'
import { SalesSources } from './SalesSources'
import { eksportujZespolCsv } from './teamCsv'

interface Props {
  wynik: WynikiZespolu
  etykietaMiesiaca: string
  otworzAgenta: (uid: string) => void
  /** Opens the reports of the person with that e-mail. */
  onRaportyAgenta: (email: string) => void
  /** Controls beside the heading. */
  stawkaPanel?: ReactNode
  dodatkoweSygnaly?: MoreBadges
  tylkoPodglad?: boolean
}

type SortKey = keyof typeof kluczeSortowaniaZespolu

/** By character codes; people with equal values stay in the order of their results. */
function sorted(people: readonly WynikOsoby[], { key, descending }: TableSort): WynikOsoby[] {
  const valueOf: (person: WynikOsoby) => string | number = kluczeSortowaniaZespolu[key as SortKey]
  const compare = (one: WynikOsoby, other: WynikOsoby) => {
    const [a, b] = [valueOf(one), valueOf(other)]
    return a > b ? 1 : a < b ? -1 : 0
  }
  return people.toSorted((one, other) => (descending ? compare(other, one) : compare(one, other)))
}

/** Everybody of an office with his month. */
export function TabelaAgentow(props: Props) {
  const { wynik, etykietaMiesiaca, otworzAgenta, stawkaPanel, tylkoPodglad } = props
  const { lista, zrodla } = wynik
  const { t } = useText('sek.PanelZespolu')
  const { t: word } = useText('sek.zespol')
  const [sort, setSort] = useState<TableSort>({ key: 'skladka', descending: true })
  const rows = useMemo(() => sorted(lista, sort), [lista, sort])
  const people = polishPlural(lista.length, word('osoba'), word('osoby'), word('osob'))

  return (
    <div className="flex flex-col gap-3">
      <Card
        flush
        title={t('zespol', { a: lista.length, b: people })}
        text={t(tylkoPodglad ? 'kliknijOsobeKartaWynikow' : 'kliknijOsobePelnaKarta')}
        actions={
          <>
            {stawkaPanel}
            {!tylkoPodglad && (
              <Button icon={FileSpreadsheet} onClick={() => eksportujZespolCsv(wynik, etykietaMiesiaca)}>
                {t('excel')}
              </Button>
            )}
          </>
        }
      >
        <Table
          wide
          // All columns fit beside the menu of a small laptop.
          className="@2xl/area:[&_:is(td,th)]:px-1.5 @2xl/area:[&_:is(td,th)]:whitespace-normal @2xl/area:[&_:is(td,th):first-child]:pl-4 @2xl/area:[&_th:not([aria-sort])_svg]:hidden"
          columns={useColumns(props)}
          rows={rows}
          rowKey={({ osoba }) => osoba.id}
          onRowClick={({ osoba }) => otworzAgenta(osoba.id)}
          sort={sort}
          onSort={(key) => setSort({ key, descending: sort.key === key ? !sort.descending : true })}
          empty={t('brakAgentow')}
        />
      </Card>
      <div className="grid items-start gap-3 wide:grid-cols-2">
        <Card title={t('aktywnoscWTymTygodniu')}>
          <HeatGrid
            withCounts
            columns={skrotyDniRoboczych()}
            rows={lista.map(({ osoba, tydzien }) => ({ label: nazwaLubEmail(osoba).split(' ')[0], counts: tydzien }))}
            steps={[0.34, 0.67]}
          />
          <p className="caption mt-2">{t('telefonyKliknieteWTrackerze')}</p>
        </Card>
        <SalesSources zrodla={zrodla} />
      </div>
    </div>
  )
}

/** What the row can do without beside the menu of a small laptop. */
const roomOnly = '@2xl/area:@max-[68rem]/area:hidden'

const monthAndYear = dateFormat({ month: '2-digit', year: 'numeric' })

function useColumns({ wynik, onRaportyAgenta, dodatkoweSygnaly, tylkoPodglad }: Props): Column<WynikOsoby>[] {
  const { t } = useText('sek.PanelZespolu')
  const { t: full } = useText()
  const { razem, biezacy, lista } = wynik

  const activity = ({ telefony, spotkania }: Pick<SumaZespolu, 'telefony' | 'spotkania'>) => (
    <>
      <span className="whitespace-nowrap">
        <b>{telefony}</b> {t('telSkrot')} ·
      </span>{' '}
      <span className="whitespace-nowrap">
        <b>{spotkania}</b> {t('spotkSkrot')}
      </span>
    </>
  )

  return [
    {
      header: t('agent'),
      sortKey: 'imie',
      total: (
        <>
          {t('razemZespol')}
          <OfLeavers total={razem.skladka} rows={lista.map(({ skladka }) => skladka)} />
        </>
      ),
      cell({ osoba }) {
        const since = odczytajCzasMs(osoba.createdAt)
        return (
          <span className="flex items-center gap-2.5">
            <span className={roomOnly}>
              <Awatar osoba={osoba} />
            </span>
            <span className="min-w-0">
              <b className="block max-w-48 truncate @max-[76rem]/area:max-w-32 font-semibold narrow:max-w-28 narrow:whitespace-normal">
                {nazwaLubEmail(osoba)}
              </b>
              {osoba.isBlocked && <Badge tone="danger">{full('userMgmt.switchedOff')}</Badge>}
              <span className="caption block max-w-48 truncate @max-[76rem]/area:max-w-32 narrow:max-w-28 narrow:whitespace-normal">
                {roleLabel(osoba.role)}
                {since !== null && t('odData', { a: monthAndYear(intlLocale()).format(since) })}
              </span>
            </span>
          </span>
        )
      },
    },
    {
      header: t('celMiesiaca'),
      sortKey: 'cel',
      total: razem.celAgentow ? tekstProcentu((razem.skladka / razem.celAgentow) * 100) : '—',
      cell({ cel, skladka }) {
        if (!cel) return <span className="text-muted">{t('brakCelu')}</span>
        const percent = (skladka / cel) * 100
        return (
          <span className="block w-28 @max-[76rem]/area:w-22">
            <span className="num flex justify-between whitespace-nowrap">
              {tekstProcentu(percent)}
              <span className="text-muted">{kwotaTysiace(cel)}</span>
            </span>
            <Progress value={percent} color={kolorRealizacjiCelu(percent)} />
          </span>
        )
      },
    },
    {
      header: t('skladka'),
      sortKey: 'skladka',
      align: 'right',
      total: kwotaZl(razem.skladka),
      cell: ({ osoba, skladka }) =>
        tylkoPodglad ? (
          <b>{kwotaZl(skladka)}</b>
        ) : (
          <button
            type="button"
            title={t('otworzRaportyTejOsoby')}
            className="link inline-flex items-center gap-1 font-semibold touch:h-11"
            onClick={() => onRaportyAgenta(osoba.email)}
          >
            {kwotaZl(skladka)}
            <BarChart3 size={14} className={roomOnly} />
          </button>
        ),
    },
    {
      header: t('prowizja'),
      sortKey: 'prowizja',
      align: 'right',
      total: razem.prowizja === null ? '—' : kwotaZl(razem.prowizja),
      cell: ({ prowizja }) => (prowizja === null ? <span className="text-muted">—</span> : kwotaZl(prowizja)),
    },
    {
      header: t('polisy'),
      sortKey: 'polisy',
      align: 'right',
      total: razem.polisy,
      cell({ polisy, poprzedniDoDnia }) {
        const change = polisy - poprzedniDoDnia.polisy
        return (
          <>
            <b>{polisy}</b>
            {biezacy && (
              <span className={classes('ml-1.5 text-xs', change >= 0 ? 'text-success-text' : 'text-danger-text')}>
                {change >= 0 ? `+${change}` : change}
              </span>
            )}
          </>
        )
      },
    },
    {
      header: t('skutecznoscLejka'),
      sortKey: 'konw',
      total: tekstUlamka(razem.skutecznosc),
      cell: ({ skutecznosc }) =>
        skutecznosc === null ? (
          <span className="text-muted">—</span>
        ) : (
          <>
            <b>{tekstUlamka(skutecznosc)}</b>{' '}
            <span className="whitespace-nowrap text-muted">
              {t('sredniaSkrot', { a: tekstUlamka(razem.skutecznosc) })}
            </span>
          </>
        ),
    },
    { header: t('aktywnosc'), sortKey: 'tel', total: activity(razem), cell: activity },
    {
      header: t('portfel'),
      sortKey: 'klienci',
      total: razem.klienci,
      cell: ({ klienci, nowi }) => (
        <>
          <span className="whitespace-nowrap">
            <b>{klienci}</b>
            {t('klientow')}
          </span>
          <span className="caption block">{t('nowych', { a: nowi })}</span>
        </>
      ),
    },
    {
      header: t('odnowienia'),
      sortKey: 'odn',
      total: razem.odnowienia,
      cell: ({ odnowienia, odnBezKontaktu }) => (
        <>
          {t('ileW30Dni', { n: odnowienia.length })}
          {odnBezKontaktu > 0 && (
            <b className="block text-xs text-danger-text">{t('bezKontaktu', { a: odnBezKontaktu })}</b>
          )}
        </>
      ),
    },
    {
      header: t('dwanascieMiesiecy'),
      cell: ({ trend }) => (
        <MiniWykres
          w={60}
          dane={trend}
          kolor={trend[11] < trend[9] && trend[9] > 0 ? toneColor('danger') : chartColor(0)}
        />
      ),
    },
    {
      header: t('sygnaly'),
      cell(person) {
        const badges = plakietkiAgenta(person, dodatkoweSygnaly)
        if (badges.length === 0) return <span className="text-muted">·</span>
        return (
          <span className="flex gap-1 @2xl/area:@max-[76rem]/area:w-13 @2xl/area:@max-[76rem]/area:flex-wrap">
            {badges.map(({ icon: Picture, tone, text }) => (
              <span
                key={text}
                role="img"
                aria-label={text}
                title={text}
                className={classes('grid size-6 place-items-center rounded-md', softTones[tone])}
              >
                <Picture size={14} />
              </span>
            ))}
          </span>
        )
      },
    },
  ]
}
