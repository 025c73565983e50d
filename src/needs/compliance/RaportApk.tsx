import { ClipboardCheck, FileSpreadsheet } from 'lucide-react'
import { useMemo, useState } from 'react'
import { type ApkUst, podsumowanieApk } from '@/core/leads/needsState'
import type { LoadedLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { dataPL } from '@/core/time/formatDates'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Segments } from '@/ui/Segments'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { exportNeedsReport } from './exportNeedsReport'
import { NeedsReportAgent } from './NeedsReportAgent'
import { type OkresRaportuApk, okresyRaportuApk, zakresOkresuApk } from './reportPeriods'

interface Props {
  leads: readonly LoadedLead[]
  ust: ApkUst
  isManager: boolean
  getDisplayName?: (email: string) => string
  navigateToLead: (leadId: string) => void
}

/** How many sales had a complete needs analysis, the weakest agent first. */
export function RaportApk({ leads, ust, isManager, getDisplayName, navigateToLead }: Props) {
  const { t } = useText('sek.Apk')
  const [period, setPeriod] = useState<OkresRaportuApk>('wlaczenie')
  const [openAgent, setOpenAgent] = useState('')
  const { od, do: last } = zakresOkresuApk(period, useNow())
  const { agenci, razem } = useMemo(() => podsumowanieApk(leads, ust, { od, do: last }), [leads, ust, od, last])
  if (!ust.pilnuj) return null
  const nameOf = (agentKey: string) => getDisplayName?.(agentKey) ?? agentKey

  const counted = ust.odKiedy ? t('liczymyOdDnia', { data: dataPL(ust.odKiedy) }) : t('liczymyOdWlaczenia')
  const accepted = ust.uznajDrukTU ? t('apkUTowarzystwaLiczySie') : t('liczySieTylkoApkKelvoZd')

  return (
    <div className="flex flex-col gap-3">
      <Card icon={ClipboardCheck} title={t('analizyPotrzebPrzySprzedazy')} text={`${counted} ${accepted}`}>
        <Segments
          label={t('analizyPotrzebPrzySprzedazy')}
          options={okresyRaportuApk.map(({ value, labelKey }) => ({ value, label: translate(labelKey) }))}
          value={period}
          onChange={setPeriod}
        />
      </Card>
      <StatGroup>
        <StatTile label={t('kafelSprzedaze')} value={razem.sprzedaze} />
        <StatTile label={t('kafelZApk')} value={razem.ok} tone="success" />
        <StatTile label={t('kafelNiepelne')} value={razem.uwaga} tone="warning" />
        <StatTile label={t('kafelBezApk')} value={razem.brak} tone="danger" />
      </StatGroup>
      {razem.sprzedaze > 0 && (
        <p className="px-1 text-sm">
          {t('procentSprzedazyZApk', { procent: razem.procent })}
          {razem.brak > 0 && <span className="text-danger-text">{` ${t('bezApk2')} ${razem.brak}.`}</span>}
          {razem.uwaga > 0 && <span className="text-warning-text">{` ${t('niepelne')} ${razem.uwaga}.`}</span>}
        </p>
      )}
      {agenci.length === 0 ? (
        <EmptyState icon={ClipboardCheck} title={t('wTymOkresieNieMaSprzedazy')} />
      ) : (
        <Card
          flush
          title={isManager ? t('agenciNajslabsiNaGorze') : t('twojeSprzedaze')}
          actions={
            <Button size="sm" icon={FileSpreadsheet} onClick={() => exportNeedsReport(agenci, nameOf)}>
              {t('excel')}
            </Button>
          }
        >
          <div className="border-t">
            {agenci.map((agent) => (
              <NeedsReportAgent
                key={agent.klucz}
                agent={agent}
                name={nameOf(agent.klucz)}
                isOpen={agent.klucz === openAgent}
                onToggle={() => setOpenAgent(agent.klucz === openAgent ? '' : agent.klucz)}
                onOpenClient={navigateToLead}
              />
            ))}
          </div>
        </Card>
      )}
    </div>
  )
}
