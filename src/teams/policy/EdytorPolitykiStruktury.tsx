import { Tags } from 'lucide-react'
import { useState } from 'react'
import { changedValues } from '@/core/changedValues'
import { normalizeCommissionRates, normalizeStructurePolicy } from '@/core/people/structurePolicy'
import { policyCategoryCatalog } from '@/core/policies/policyCategories'
import type { OfertaKlienta, PolitykaStruktury } from '@/core/records/organization'
import type { FinancialPreferences } from '@/core/records/user'
import { withColon } from '@/core/text'
import type { ActionReport, SetToast } from '@/core/toastMessage'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { ChipGroup } from '@/ui/ChipGroup'
import { toggled } from '@/ui/option'
import { useUnsavedDraft } from '@/ui/unsavedDraft'
import { useBusy } from '@/ui/useBusy'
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
  const version = JSON.stringify(stored)
  // Whatever changes under it replaces the working copy.
  const [work, setWork] = useState({ version, draft: stored })
  const draft = work.version === version ? work.draft : stored
  const setDraft = (changed: PolitykaStruktury) => setWork({ version, draft: changed })
  const [report, setReport] = useState<ActionReport | null>(null)
  const [isBusy, run] = useBusy()
  const isChanged = JSON.stringify(draft) !== version
  useUnsavedDraft(isChanged)

  async function store(policy: PolitykaStruktury): Promise<PolitykaStruktury> {
    // Another director may have changed the rest since it was read.
    const changes = changedValues(stored, policy)
    const saved = normalizeStructurePolicy(await ustawPolitykeStruktury(strukturaId, changes))
    poZapisie?.(saved)
    return saved
  }

  /** What else is being changed here stays as it is. */
  async function storeOffer(ofertaKlienta: OfertaKlienta) {
    const saved = await store({ ...stored, ofertaKlienta })
    const others = { ...changedValues(stored, draft), ofertaKlienta: saved.ofertaKlienta }
    setWork({ version: JSON.stringify(saved), draft: { ...saved, ...others } })
  }

  async function save() {
    const stawki = normalizeCommissionRates(draft.stawki)
    if (draft.stawki && !stawki) return setReport({ type: 'error', message: t('stawkiZle') })
    setReport(null)
    try {
      await store({ ...draft, stawki })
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
        <Button variant="primary" size="lg" busy={isBusy} disabled={!isChanged} onClick={() => void run(save)}>
          {t('zapisz')}
        </Button>
        {isChanged && !isBusy && (
          <Button size="lg" onClick={() => setDraft(stored)}>
            {t('cofnij')}
          </Button>
        )}
      </div>
      {report && <Banner tone={report.type === 'error' ? 'danger' : 'success'}>{report.message}</Banner>}
      <OfertaBiura
        key={JSON.stringify(stored.ofertaKlienta)}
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
