import { Building2, FileSpreadsheet, RefreshCw, Users } from 'lucide-react'
import { useState } from 'react'
import { eksportujRankingBiurCsv } from '@/reports/structure/structureRanking'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Loading } from '@/ui/Loading'
import { Page } from '@/ui/Page'
import { PageSection } from '@/ui/PageSection'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { FailedOffices } from '../structure/FailedOffices'
import { PrzelacznikMiesiaca } from '../structure/PrzelacznikMiesiaca'
import type { Przesuniecie } from '../structure/structureMonths'
import { SygnalyBiur } from '../structure/SygnalyBiur'
import { KartaWynikuBiura } from './KartaWynikuBiura'
import { TabelaWszystkichAgentow } from './TabelaWszystkichAgentow'

interface Props {
  S: WynikiStruktury
  etykieta: string
  przesuniecie: Przesuniecie
  setPrzesuniecie: (offset: Przesuniecie) => void
  userOrgId: string | null
  wybierz: (orgId: string, agent?: string) => void
}

/** All offices of the director side by side, and everybody in them. */
export function PulpitOrganizacji(props: Props) {
  const { S, etykieta, przesuniecie, setPrzesuniecie, userOrgId, wybierz } = props
  const { t } = useText('sek.PanelDyrektora')
  const { t: shared } = useText('strukturaDyrektor')
  const [tab, setTab] = useState<'wyniki' | 'agenci'>('wyniki')
  const isLoading = S.pierwszeWczytanie || !S.struktura
  const biezacy = przesuniecie === 0

  return (
    <Page
      title={S.struktura?.nazwa || shared('struktura')}
      text={isLoading ? shared('wczytuje') : t('podtytul', { n: S.listaBiur.length })}
      actions={
        <>
          <PrzelacznikMiesiaca teraz={S.teraz} przesuniecie={przesuniecie} setPrzesuniecie={setPrzesuniecie} />
          <Button icon={RefreshCw} busy={S.laduje} title={shared('odswiezPodpowiedz')} onClick={S.odswiezWszystko}>
            {shared('odswiez')}
          </Button>
        </>
      }
    >
      <FailedOffices S={S} />
      <Tabs
        label={t('etykieta')}
        options={[
          { value: 'wyniki', label: t('zakladkaWyniki'), icon: Building2 },
          { value: 'agenci', label: t('zakladkaAgenci'), icon: Users },
        ]}
        value={tab}
        onChange={setTab}
      >
        {isLoading ? (
          <Loading text={shared('wczytujeKarty')} />
        ) : tab === 'agenci' ? (
          <TabelaWszystkichAgentow
            S={S}
            etykieta={etykieta}
            biezacy={biezacy}
            wybierz={wybierz}
            userOrgId={userOrgId}
          />
        ) : (
          <OfficeResults S={S} etykieta={etykieta} biezacy={biezacy} wybierz={wybierz} userOrgId={userOrgId} />
        )}
      </Tabs>
    </Page>
  )
}

function OfficeResults({
  S,
  etykieta,
  biezacy,
  wybierz,
  userOrgId,
}: Pick<Props, 'S' | 'etykieta' | 'wybierz' | 'userOrgId'> & { biezacy: boolean }) {
  const { t } = useText('sek.PanelDyrektora')
  const { t: shared } = useText('strukturaDyrektor')
  const { ranking, sumy } = S
  return (
    <PageSection
      title={t('wynikiBiur', { miesiac: etykieta })}
      text={t('wynikiOpis')}
      actions={
        <Button icon={FileSpreadsheet} onClick={() => eksportujRankingBiurCsv(ranking, sumy, etykieta)}>
          {shared('eksport')}
        </Button>
      }
    >
      <div className="flex flex-col gap-3">
        {ranking.map((row, place) => (
          <KartaWynikuBiura
            key={row.orgId}
            w={row}
            miejsce={place + 1}
            biezacy={biezacy}
            wlasne={row.orgId === userOrgId}
            onClick={() => wybierz(row.orgId)}
          />
        ))}
        {ranking.length === 0 ? (
          <Card>
            <EmptyState icon={Building2} title={shared('brakBiur')} />
          </Card>
        ) : (
          <KartaWynikuBiura w={{ ...sumy, nazwa: t('sumaFirmy') }} biezacy={biezacy} suma={sumy.biura} />
        )}
        <SygnalyBiur sygnaly={S.sygnaly} wejdzDoBiura={(orgId) => wybierz(orgId)} />
        <p className="caption">{t('gdzieReszta')}</p>
      </div>
    </PageSection>
  )
}
