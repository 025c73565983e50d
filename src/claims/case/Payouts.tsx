import { Banknote, Plus } from 'lucide-react'
import { formatMoney } from '@/core/formatAmounts'
import { readMoney } from '@/core/readAmounts'
import { dzisIso } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'
import { dodajWyplate } from '../caseServices'
import type { CasePart, PayoutDraft } from './casePart'
import { CaseSection } from './CaseSection'

export function Payouts(part: CasePart) {
  const { t } = useText('szkody.wyplaty')
  const { wyplaty, kwoty } = part.sprawa

  return (
    <CaseSection icon={Banknote} title={t('tytul')}>
      {wyplaty.length === 0 ? (
        <p className="text-sm text-muted">{t('brak')}</p>
      ) : (
        <ul className="flex flex-col gap-1">
          {wyplaty.map(({ kwota, data, opis }, place) => (
            <li key={place} className="num wrap-anywhere">
              <strong className="font-semibold">{formatMoney(kwota, kwoty.waluta || 'PLN')}</strong>
              {[data, opis].map((fact) => fact && ` · ${fact}`)}
            </li>
          ))}
        </ul>
      )}
      {part.isEditable && <NewPayout {...part} />}
    </CaseSection>
  )
}

function NewPayout({ ctx, sprawa, drafts, setDraft, dropDraft, isBlocked, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText('szkody')
  const draft = drafts.payout ?? { kwota: '', data: dzisIso(), opis: '' }
  const change = (values: Partial<PayoutDraft>) => setDraft('payout', { ...draft, ...values })

  async function add() {
    const action = () => dodajWyplate(ctx, sprawa, draft)
    if (await wykonajAkcjeSprawy('wyplata', action, t('wyplaty.zapisano'))) dropDraft('payout', drafts.payout)
  }

  return (
    <div className="flex flex-wrap items-end gap-3 *:min-w-36 *:flex-1">
      <PoleTekstowe
        etykieta={t('wyplaty.kwota')}
        tryb="liczba"
        max={12}
        value={draft.kwota}
        onChange={(text) => change({ kwota: text.replace(/[^\d.,]/g, '') })}
      />
      <Field label={t('wyplaty.data')}>
        <DateInput value={draft.data} onChange={(data) => change({ data })} />
      </Field>
      {!sprawa.osobowa && (
        <PoleTekstowe
          etykieta={t('wyplaty.zaCo')}
          tryb="krotkie"
          max={300}
          value={draft.opis}
          onChange={(opis) => change({ opis })}
        />
      )}
      <Button
        size="lg"
        variant="primary"
        icon={Plus}
        className="max-w-36"
        // Any payout counts as the insurer's decision, and none can be taken back.
        disabled={!readMoney(draft.kwota) || isBlocked('wyplata')}
        onClick={add}
      >
        {t('dodaj')}
      </Button>
    </div>
  )
}
