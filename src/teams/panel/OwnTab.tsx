import type { Stored } from '@/core/database/documents'
import type { Kandydat } from '@/core/records/recruitment'
import { nazwaLubEmail } from '@/core/people/people'
import { monthWithin } from '@/core/time/formatDates'
import { kluczMiesiaca, tydzienPodsumowania, zakresMiesiaca } from '@/core/time/periods'
import type { MonthGoals } from '@/reports/goals/goalsByMonth'
import type { SprzedazProduktow } from '@/reports/salesByProduct'
import { SprzedazPoProduktach } from '@/reports/SprzedazPoProduktach'
import { dobreWiesci } from '@/reports/team/dobreWiesci'
import type { SygnalMenadzera } from '@/reports/team/managerSignals'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { LoadFailed } from '@/ui/LoadFailed'
import { useText } from '@/ui/useText'
import { MoodsCard } from '../people/MoodsCard'
import { PlannedTalks } from '../people/PlannedTalks'
import type { TeamRecords } from '../people/useTeamRecords'
import { WeeklySummaries } from '../people/WeeklySummaries'
import { EdytorStawkiBiura } from '../structure/EdytorStawkiBiura'
import { licenceBadges } from './agentBadges'
import type { ZakladkaKarty, ZakladkaZespolu } from './panelTables'
import { PulpitZespolu } from './PulpitZespolu'
import { TabelaAgentow } from './TabelaAgentow'
import { type MiesiacCelow, TabelaCelow, type ZapiszCele } from './TabelaCelow'

interface Props {
  tab: ZakladkaZespolu
  wynik: WynikiZespolu
  sprzedaz: SprzedazProduktow | null
  celeWgMiesiaca: Readonly<Record<string, MonthGoals | undefined>>
  celBiura: number | null
  stawka: number | null
  /** In the month before the one that is shown. */
  stawkaPoprzednia: number | null
  etykietaMiesiaca: string
  sygnaly: readonly SygnalMenadzera[]
  records: TeamRecords
  kandydaci?: readonly Stored<Kandydat>[]
  teraz: number
  openAgent: (uid: string, tab?: ZakladkaKarty) => void
  openCandidate: (id: string) => void
  goTo: (tab: ZakladkaZespolu) => void
  onReports: (email: string) => void
  onWithoutAdviser: () => void
  saveGoals: ZapiszCele
  saveRate: (rate: number) => Promise<unknown>
}

const talksOnDashboard = 4

export function nameOfMonth(ms: number): string {
  return monthWithin(new Date(ms).getMonth())
}

/** The month before, this one and the next. */
export function goalMonths(teraz: number): MiesiacCelow[] {
  return [-1, 0, 1].map((offset) => {
    const { od } = zakresMiesiaca(teraz, offset)
    return { klucz: kluczMiesiaca(od), nazwa: nameOfMonth(od), biezacy: offset === 0 }
  })
}

/** The tabs that the panel does not get from elsewhere: dashboard, agents, goals. */
export function OwnTab(props: Props) {
  const { tab, wynik, etykietaMiesiaca, records, teraz, openAgent, goTo } = props
  const { t } = useText('sek.ZespolView')
  const everybody = wynik.lista.map(({ osoba }) => osoba)
  const ludzie = everybody.filter(({ isBlocked }) => !isBlocked)
  const talks = { ludzie, rozmowy: records.rozmowy, teraz, onOpen: (uid: string) => openAgent(uid, 'rozmowy') }
  const salesTable = (
    <SprzedazPoProduktach
      dane={props.sprzedaz}
      nazwa={(uid) => nazwaLubEmail(everybody.find(({ id }) => id === uid))}
      tytul={t('sprzedazPoProduktach')}
      podtytul={t('biuroRazemIKazdyAgentOsobno', { a: etykietaMiesiaca })}
    />
  )

  if (tab === 'agenci') {
    return (
      <div className="flex flex-col gap-3">
        <TabelaAgentow
          wynik={wynik}
          etykietaMiesiaca={etykietaMiesiaca}
          otworzAgenta={openAgent}
          onRaportyAgenta={props.onReports}
          stawkaPanel={<EdytorStawkiBiura stawka={props.stawka} biezacy={wynik.biezacy} zapisz={props.saveRate} />}
          dodatkoweSygnaly={({ osoba }) => licenceBadges(records.papiery[osoba.id], teraz)}
        />
        {salesTable}
      </div>
    )
  }

  if (tab === 'cele') {
    const below = (
      <div className="flex flex-col gap-3">
        <PlannedTalks {...talks} title={t('zaplanowaneRozmowy')} />
        <WeeklySummaries
          ludzie={ludzie}
          podsumowania={records.podsumowania}
          onOpen={(uid) => openAgent(uid, 'rozmowy')}
        />
      </div>
    )
    // The table would offer to save its hints over the goals that it does not know.
    if (records.bladCelow) {
      return (
        <div className="flex flex-col gap-3">
          <LoadFailed className="panel" text={t('bladCelow')} />
          {below}
        </div>
      )
    }
    return (
      <TabelaCelow
        wynik={wynik}
        miesiace={goalMonths(teraz)}
        celeWgMiesiaca={props.celeWgMiesiaca}
        zapiszCele={props.saveGoals}
        otworzAgenta={openAgent}
        ponizej={below}
      />
    )
  }

  return (
    <div className="flex flex-col gap-3">
      <PulpitZespolu
        pokazBezDoradcy={props.onWithoutAdviser}
        wynik={wynik}
        sygnaly={props.sygnaly}
        wiesci={dobreWiesci(wynik)}
        celBiura={props.celBiura}
        kandydaci={props.kandydaci}
        etykietaMiesiaca={etykietaMiesiaca}
        stawkaPoprzednia={props.stawkaPoprzednia}
        otworzAgenta={openAgent}
        otworzKandydata={props.openCandidate}
        idzDo={goTo}
        kartyBoczne={
          <>
            <MoodsCard
              ludzie={ludzie}
              podsumowania={records.podsumowania}
              tydzien={tydzienPodsumowania(teraz)}
              onRead={() => goTo('cele')}
            />
            <PlannedTalks {...talks} title={t('najblizszeRozmowy')} limit={talksOnDashboard} />
          </>
        }
      />
      {salesTable}
    </div>
  )
}
