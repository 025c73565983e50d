import { Tags } from 'lucide-react'
import { useState } from 'react'
import type { FormDraft } from '@/core/merging/mergeForm'
import { normalizeCommissionRates, normalizeStructurePolicy } from '@/core/people/structurePolicy'
import { policyCategoryCatalog } from '@/core/policies/policyCategories'
import type { OfertaKlienta, PolitykaStruktury } from '@/core/records/organization'
import type { FinancialPreferences } from '@/core/records/user'
import { withColon } from '@/core/texts/text'
import type { ActionReport, SetToast } from '@/ui/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { toggled } from '@/ui/option'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { OfertaBiura } from '../offer/OfertaBiura'
import { structureFailure, ustawPolitykeStruktury } from '../structureCalls'
import { PolicyOptionCard } from './PolicyOptionCard'
import { StawkiStruktury } from './StawkiStruktury'
import { polaPolitykiStruktury, type PolicyOffice } from './structurePolicyOptions'

interface Props {
  strukturaId: string
  /** As last read. */
  polityka: unknown
  biura?: readonly PolicyOffice[]
  email: string
  /** Gets the policy as the server stored it. */
  poZapisie?: (polityka: PolitykaStruktury) => void
  /** Proposed when the director begins to set the rates. */
  stawkiStartowe?: FinancialPreferences
}

/** What a director imposes on all offices of his structure. */
export function EdytorPolitykiStruktury(props: Props) {
  const { strukturaId, polityka, biura = [], email, poZapisie, stawkiStartowe } = props
  const { t } = useText('strukturaUstawienia')
  const { t: full } = useText()
  const stored = normalizeStructurePolicy(polityka)
  const [draft, setDraft, { opened, isTyped, startAnew }] = useDraft(null, strukturaId, stored)
  const [report, setReport] = useState<ActionReport | null>(null)
  const [isBusy, run] = useBusy()

  async function store(changed: FormDraft<PolitykaStruktury>): Promise<boolean> {
    const saved = await ustawPolitykeStruktury(strukturaId, changed)
    if (saved) poZapisie?.(normalizeStructurePolicy(saved))
    return saved !== null
  }

  /** What else is being changed here stays as it is. */
  function storeOffer({ opened, edited }: FormDraft<OfertaKlienta>): Promise<boolean> {
    return store({ opened: { ...stored, ofertaKlienta: opened }, edited: { ...stored, ofertaKlienta: edited } })
  }

  async function save() {
    const stawki = normalizeCommissionRates(draft.stawki)
    if (draft.stawki && !stawki) return setReport({ type: 'error', message: t('stawkiZle') })
    setReport(null)
    try {
      if (!(await store({ opened, edited: { ...draft, stawki } }))) return
      startAnew()
      setReport({ type: 'success', message: t('zapisano') })
    } catch (error) {
      setReport({ type: 'error', message: `${withColon(t('bladZapisu'))} ${structureFailure(error)}` })
    }
  }

  const sayOnLine: SetToast = (toast) => {
    if (toast && typeof toast === 'object')
      setReport({ type: toast.type === 'error' ? 'error' : 'success', message: toast.message })
  }
  const sold = draft.rodzajeSprzedazy ?? []

  function chooseSold(kinds: string[]) {
    setDraft({ ...draft, rodzajeSprzedazy: kinds.length > 0 ? kinds : null })
  }

  return (
    <div className="flex flex-col gap-3">
      <Banner>{t('wstep')}</Banner>
      {polaPolitykiStruktury.map((aspect) => (
        <PolicyOptionCard
          key={aspect.field}
          aspect={aspect}
          value={draft[aspect.field]}
          onChange={(value) => setDraft({ ...draft, [aspect.field]: value })}
          stored={stored}
          offices={biura}
          disabled={isBusy}
        />
      ))}
      <StawkiStruktury
        value={draft.stawki}
        stored={stored.stawki}
        starting={stawkiStartowe}
        disabled={isBusy}
        onChange={(stawki) => setDraft({ ...draft, stawki })}
      />
      <Card icon={Tags} title={t('tytulRodzaje')} text={t('opisRodzaje')}>
        <ChipGroup
          label={t('tytulRodzaje')}
          options={policyCategoryCatalog.map(({ id, labelKey }) => ({ value: id as string, label: full(labelKey) }))}
          value={sold}
          disabled={isBusy}
          onChange={(kind) => chooseSold(toggled(sold, kind))}
        />
        {draft.rodzajeSprzedazy && (
          <Button className="mt-3" disabled={isBusy} onClick={() => chooseSold([])}>
            {t('decydujeAgent')}
          </Button>
        )}
      </Card>
      <div className="flex flex-wrap items-center gap-2">
        <Button variant="primary" size="lg" busy={isBusy} disabled={!isTyped} onClick={() => void run(save)}>
          {t('zapisz')}
        </Button>
        {isTyped && !isBusy && (
          <Button size="lg" onClick={startAnew}>
            {t('cofnij')}
          </Button>
        )}
      </div>
      {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
      <OfertaBiura
        oferta={stored.ofertaKlienta}
        email={email}
        tytul={t('ofertaTytul')}
        opis={t('ofertaOpis')}
        setAiToast={sayOnLine}
        onSave={storeOffer}
      />
    </div>
  )
}
