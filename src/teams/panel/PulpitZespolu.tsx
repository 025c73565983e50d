import { CalendarCheck, Coins, FileCheck, RefreshCw, Sparkles, Star, TrendingUp, Trophy } from 'lucide-react'
import type { ReactNode } from 'react'
import { kwotaTysiace, kwotaZl } from '@/core/amounts/formatAmounts'
import type { DobraWiesc } from '@/reports/team/dobreWiesci'
import type { KandydatBiura, SygnalMenadzera } from '@/reports/team/managerSignals'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { WykresSlupkowy } from '@/ui/charts/WykresSlupkowy'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { textTones, type Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { AttentionCard } from './dashboard/AttentionCard'
import { GoalRanking } from './dashboard/GoalRanking'
import { PremiumCard } from './dashboard/PremiumCard'
import { Lejek } from './Lejek'
import { tekstUlamka, type ZakladkaKarty, type ZakladkaZespolu } from './panelTables'

interface Props {
  wynik: WynikiZespolu
  sygnaly: readonly SygnalMenadzera[]
  wiesci: readonly DobraWiesc[]
  celBiura: number | null
  /** Without them nothing is said of recruitment. */
  kandydaci?: readonly Pick<KandydatBiura, 'etap'>[]
  etykietaMiesiaca: string
  /** The office's commission in percent, in the month before. */
  stawkaPoprzednia: number | null
  otworzAgenta: (uid: string, tab?: ZakladkaKarty) => void
  otworzKandydata: (id: string) => void
  idzDo: (tab: ZakladkaZespolu) => void
  pokazBezDoradcy?: () => void
  /** More cards for the side column. */
  kartyBoczne?: ReactNode
  tylkoPodglad?: boolean
  /** He may set goals although the rest is only for reading. */
  mozeCele?: boolean
}

/** One month of an office on one screen. */
export function PulpitZespolu(props: Props) {
  const { wynik, sygnaly, wiesci, celBiura, kandydaci, otworzAgenta, idzDo, kartyBoczne, tylkoPodglad, mozeCele } =
    props
  const { razem } = wynik
  const setGoals = !tylkoPodglad || mozeCele ? () => idzDo('cele') : undefined

  return (
    <div className="grid items-start gap-3 wide:grid-cols-3">
      <div className="flex min-w-0 flex-col gap-3 wide:col-span-2">
        <PremiumCard
          wynik={wynik}
          cel={(celBiura ?? razem.celAgentow) || null}
          etykietaMiesiaca={props.etykietaMiesiaca}
          onSetGoals={setGoals}
        />
        <KeyFigures wynik={wynik} stawkaPoprzednia={props.stawkaPoprzednia} tylkoPodglad={tylkoPodglad} />
        <AttentionCard
          sygnaly={sygnaly}
          lista={wynik.lista}
          otworzAgenta={otworzAgenta}
          otworzKandydata={props.otworzKandydata}
          idzDo={idzDo}
          pokazBezDoradcy={props.pokazBezDoradcy}
        />
        <TrendCard wynik={wynik} />
      </div>
      <div className="flex min-w-0 flex-col gap-3">
        <GoalRanking lista={wynik.lista} otworzAgenta={otworzAgenta} onSetGoals={setGoals} />
        {kartyBoczne}
        <GoodNews wiesci={wiesci} />
        <FunnelCard wynik={wynik} />
        {!tylkoPodglad && kandydaci && (
          <RecruitmentCard kandydaci={kandydaci} sygnaly={sygnaly} onOpen={() => idzDo('kandydaci')} />
        )}
      </div>
    </div>
  )
}

function signed(amount: number): string {
  return `${amount >= 0 ? '+' : ''}${amount}`
}

function KeyFigures({
  wynik,
  stawkaPoprzednia,
  tylkoPodglad,
}: Pick<Props, 'wynik' | 'stawkaPoprzednia' | 'tylkoPodglad'>) {
  const { t } = useText('sek.PanelZespolu')
  const { razem, biezacy } = wynik
  const { poprzedni, poprzedniDoDnia } = razem

  const commissionBefore = ({ skladka }: typeof poprzedni) => (skladka * (stawkaPoprzednia ?? 0)) / 100

  function comparedToDay(commission: number): string {
    const before = commissionBefore(poprzedniDoDnia)
    if (before === 0) return t(commission > 0 ? 'noweWTymOkresie' : 'bezZmian')
    return t('doTegoDniaWPoprzednim', { p: signed(Math.round(((commission - before) / before) * 100)) })
  }

  function commissionNote(): string {
    if (razem.prowizja === null) return t(tylkoPodglad ? 'biuroNieUstawiloStawki' : 'ustawStawkeWZakladceAgenci')
    if (biezacy) return comparedToDay(razem.prowizja)
    return t('poprzedniMiesiac', { a: kwotaZl(commissionBefore(poprzedni)) })
  }

  return (
    <StatGroup>
      <StatTile
        label={t('prowizjaBiura')}
        icon={Coins}
        value={razem.prowizja === null ? '—' : kwotaZl(razem.prowizja)}
        note={commissionNote()}
      />
      <StatTile
        label={t('polisySprzedane')}
        icon={FileCheck}
        value={razem.polisy}
        note={
          biezacy
            ? t('polisyDoTegoDnia', { a: signed(razem.polisy - poprzedniDoDnia.polisy) })
            : t('polisyPoprzednio', { n: poprzedni.polisy })
        }
      />
      <StatTile
        label={t('spotkaniaOdbyte')}
        icon={CalendarCheck}
        value={razem.spotkania}
        note={t('telefonowWMiesiacu', { a: razem.telefony })}
      />
      <StatTile
        label={t('odnowieniaW30Dni')}
        icon={RefreshCw}
        value={razem.odnowienia}
        note={
          razem.odnBezKontaktu > 0 ? (
            <b className="text-danger-text">{t('bezKontaktuZKlientem', { a: razem.odnBezKontaktu })}</b>
          ) : (
            t('wszystkieZKontaktem')
          )
        }
      />
    </StatGroup>
  )
}

function TrendCard({ wynik: { razem, etykietyTrendu, biezacy } }: Pick<Props, 'wynik'>) {
  const { t } = useText('sek.PanelZespolu')
  const [first] = razem.trend
  const change = first > 0 ? Math.round((((razem.trend.at(-1) ?? 0) - first) / first) * 100) : null

  return (
    <Card
      title={t('skladkaOstatnie12Miesiecy')}
      actions={
        change !== null && (
          <span className={classes('num text-sm font-medium', textTones[change >= 0 ? 'success' : 'danger'])}>
            {`${signed(change)}${t('do')} ${etykietyTrendu[0]}`}
          </span>
        )
      }
    >
      <WykresSlupkowy dane={razem.trend} etykiety={etykietyTrendu} format={kwotaTysiace} />
      {biezacy && <p className="caption mt-2">{t('ostatniSlupekToBiezacy')}</p>}
    </Card>
  )
}

const newsIcons: Record<DobraWiesc['typ'], { icon: Icon; tone: Tone }> = {
  rekord: { icon: Trophy, tone: 'warning' },
  cel: { icon: Trophy, tone: 'warning' },
  pierwsza: { icon: Star, tone: 'accent' },
  wzrost: { icon: TrendingUp, tone: 'success' },
}
const shownNews = 6

function GoodNews({ wiesci }: Pick<Props, 'wiesci'>) {
  const { t } = useText('sek.PanelZespolu')
  if (wiesci.length === 0) return null
  return (
    <Card title={t('dobreWiesci')} icon={Sparkles}>
      <ul className="flex flex-col gap-2 text-sm">
        {wiesci.slice(0, shownNews).map(({ typ, kto, tekst }) => {
          const { icon: Picture, tone } = newsIcons[typ]
          return (
            <li key={`${typ} ${kto}`} className="flex gap-2">
              <Picture size={16} className={classes('mt-0.5 flex-none', textTones[tone])} />
              {tekst}
            </li>
          )
        })}
      </ul>
    </Card>
  )
}

function FunnelCard({ wynik: { razem } }: Pick<Props, 'wynik'>) {
  const { t } = useText('sek.PanelZespolu')
  return (
    <Card title={t('lejekZespolu')}>
      <Lejek lejek={razem.lejek} />
      <p className="mt-3 text-sm text-soft">
        {t('odLeadaDoPolisy')}
        <b className="num">{tekstUlamka(razem.skutecznosc)}</b>
      </p>
    </Card>
  )
}

const stagesInProgress = ['nowy', 'kontakt', 'rozmowa', 'decyzja']

function RecruitmentCard({
  kandydaci,
  sygnaly,
  onOpen,
}: Required<Pick<Props, 'kandydaci' | 'sygnaly'>> & { onOpen: () => void }) {
  const { t } = useText('sek.PanelZespolu')
  const count = (fits: (stage: string) => boolean) => kandydaci.filter(({ etap }) => fits(etap ?? '')).length
  const waiting = sygnaly.filter(({ typ }) => typ === 'kandydat').length
  const figures: [string, number, Tone][] = [
    [t('wToku'), count((stage) => stagesInProgress.includes(stage)), 'neutral'],
    [t('czeka'), waiting, waiting > 0 ? 'danger' : 'neutral'],
    [t('przyjetych'), count((stage) => stage === 'przyjety'), 'success'],
  ]

  return (
    <Card title={t('rekrutacjaWSkrocie')}>
      <dl className="mb-3 grid grid-cols-3 gap-3">
        {figures.map(([label, value, tone]) => (
          <div key={label} className="flex flex-col-reverse">
            <dt className="caption">{label}</dt>
            <dd className={classes('num text-xl font-semibold', textTones[tone])}>{value}</dd>
          </div>
        ))}
      </dl>
      <Button block onClick={onOpen}>
        {t('otworzRekrutacje')}
      </Button>
    </Card>
  )
}
