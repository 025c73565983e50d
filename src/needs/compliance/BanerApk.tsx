import { useMemo } from 'react'
import {
  type ApkUst,
  etykietaStanuApk,
  grupaStanuApk,
  sprzedazeDoUzupelnienia,
  tekstLicznikaApk,
} from '@/core/leads/needsState'
import type { LoadedLead } from '@/core/records/lead'
import { dataPL } from '@/core/time/formatDates'
import { Button } from '@/ui/Button'
import { FoldedPanel } from '@/ui/FoldedPanel'
import { useText } from '@/ui/useText'

const mostListed = 15

interface Props {
  leads: readonly LoadedLead[]
  ust: ApkUst
  onOtworzKlienta: (lead: LoadedLead) => void
  onPrzygotuj: (lead: LoadedLead) => void
}

/** The agent's sales whose needs analysis is missing or incomplete. */
export function BanerApk({ leads, ust, onOtworzKlienta, onPrzygotuj }: Props) {
  const { t } = useText('sek.Apk')
  const sales = useMemo(() => sprzedazeDoUzupelnienia(leads, ust), [leads, ust])
  if (sales.length === 0) return null
  const missing = sales.filter(({ stan }) => grupaStanuApk(stan) === 'brak').length

  return (
    <FoldedPanel title={t('analizyPotrzeb')} count={sales.length} tone={missing > 0 ? 'danger' : undefined}>
      <p className="text-sm">
        {tekstLicznikaApk(sales.length)}
        {missing > 0 && <span className="text-danger-text"> {t('bezApkNawias', { n: missing })}</span>}
      </p>
      <ul className="mt-3 -mb-2 divide-y border-t">
        {sales.slice(0, mostListed).map(({ lead, stan, dzien }) => (
          <li key={lead.id} className="flex items-center gap-3 py-2">
            <button type="button" className="group min-w-0 flex-1 text-left" onClick={() => onOtworzKlienta(lead)}>
              <span className="block truncate font-medium group-hover:underline">
                {lead.name || lead.companyName || t('klient')}
              </span>
              <span className="caption block">
                {t('sprzedaz')} {dataPL(dzien)} · {etykietaStanuApk(stan)}
              </span>
            </button>
            {grupaStanuApk(stan) === 'brak' ? (
              <Button size="sm" onClick={() => onPrzygotuj(lead)}>
                {t('przygotuj')}
              </Button>
            ) : (
              <Button size="sm" onClick={() => onOtworzKlienta(lead)}>
                {t('otworz')}
              </Button>
            )}
          </li>
        ))}
      </ul>
    </FoldedPanel>
  )
}
