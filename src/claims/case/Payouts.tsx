import { Banknote, Pencil, Plus, Trash2 } from 'lucide-react'
import { isImpossibleDay } from '@/core/claims/claimDeadlines'
import { sameValue } from '@/core/database/storedValues'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import type { WyplataSprawy } from '@/core/records/claim'
import { translate } from '@/core/texts/text'
import { warsawToday } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { IconButton } from '@/ui/IconButton'
import type { Option } from '@/ui/option'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import { dodajWyplate, poprawWyplate, type Sprawa } from '../caseServices'
import { payingPolicies } from '../policy/policyClaims'
import type { CasePart, PayoutDraft } from './casePart'
import { CaseSection } from './CaseSection'

export function Payouts(part: CasePart) {
  const { t } = useText('szkody.wyplaty')
  const { ctx, sprawa, wlasciciel, drafts, setDraft, dropDraft, ask, isBlocked, wykonajAkcjeSprawy } = part
  const { wyplaty, kwoty } = sprawa
  // What was noted on a policy became a closed case by itself, whose amount nobody has checked.
  const isEditable = part.isEditable || (wlasciciel && sprawa.zrodlo === 'portfel_migracja')

  const policies = policyOptions(sprawa)

  function correct(payout: WyplataSprawy) {
    const { kwota, data, opis, polisa } = payout
    setDraft('payout', { kwota: String(kwota).replace('.', ','), data, opis, polisa, poprawiana: payout })
  }
  async function remove(payout: WyplataSprawy) {
    if (!(await ask(t('pytanieUsun', { kwota: formatMoney(payout.kwota, kwoty.waluta || 'PLN'), data: payout.data }))))
      return
    const isRemoved = await wykonajAkcjeSprawy('wyplata', () => poprawWyplate(ctx, sprawa, payout, null))
    if (isRemoved && sameValue(drafts.payout?.poprawiana, payout)) dropDraft('payout', drafts.payout)
  }

  return (
    <CaseSection icon={Banknote} title={t('tytul')}>
      {wyplaty.length === 0 ? (
        <p className="text-sm text-muted">{t('brak')}</p>
      ) : (
        <ul className="flex flex-col gap-1">
          {wyplaty.map((payout, place) => (
            <li key={place} className="flex items-center gap-1">
              <span className="num wrap-anywhere">
                <strong className="font-semibold">{formatMoney(payout.kwota, kwoty.waluta || 'PLN')}</strong>
                {[payout.data, payout.opis, policies.find(({ value }) => value === payout.polisa)?.label].map(
                  (fact) => fact && ` · ${fact}`,
                )}
              </span>
              {isEditable && (
                <>
                  <IconButton idle icon={Pencil} label={translate('szkody.popraw')} onClick={() => correct(payout)} />
                  <IconButton
                    idle
                    icon={Trash2}
                    label={translate('szkody.usun')}
                    disabled={isBlocked('wyplata')}
                    onClick={() => void remove(payout)}
                  />
                </>
              )}
            </li>
          ))}
        </ul>
      )}
      {isEditable && <PayoutForm {...part} />}
    </CaseSection>
  )
}

/** None where only one policy can have paid. */
function policyOptions(sprawa: Sprawa): Option<string>[] {
  const policies = payingPolicies(sprawa).map(({ klucz, towarzystwo, produkt, numer }) => ({
    value: klucz,
    label: [produkt || towarzystwo, numer].filter(Boolean).join(' '),
  }))
  return policies.length > 1 ? policies : []
}

function PayoutForm({ ctx, sprawa, drafts, setDraft, dropDraft, isBlocked, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText('szkody')
  const policies = policyOptions(sprawa)
  const draft = drafts.payout ?? { kwota: '', data: warsawToday(), opis: '', polisa: policies[0]?.value }
  const change = (values: Partial<PayoutDraft>) => setDraft('payout', { ...draft, ...values })

  const { poprawiana } = draft
  const isImpossible = draft.data !== poprawiana?.data && isImpossibleDay(draft.data, sprawa, warsawToday())

  async function save() {
    const action = () => (poprawiana ? poprawWyplate(ctx, sprawa, poprawiana, draft) : dodajWyplate(ctx, sprawa, draft))
    if (await wykonajAkcjeSprawy('wyplata', action, t('wyplaty.zapisano'))) dropDraft('payout', drafts.payout)
  }

  return (
    <div className="flex flex-wrap items-start gap-3 *:min-w-36 *:flex-1">
      <PoleTekstowe
        etykieta={t('wyplaty.kwota')}
        podpowiedz={sprawa.kwoty.waluta || 'PLN'}
        tryb="liczba"
        max={12}
        value={draft.kwota}
        onChange={(text) => change({ kwota: text.replace(/[^\d.,]/g, '') })}
      />
      <Field
        label={t('wyplaty.data')}
        error={isImpossible && t('sprawa.niemozliwyDzien', { data: sprawa.dataZdarzenia })}
      >
        <DateInput past value={draft.data} onChange={(data) => change({ data })} />
      </Field>
      {policies.length > 0 && (
        <Field label={translate('deadlines.policyGeneric')}>
          <Select options={policies} value={draft.polisa} onChange={(polisa) => change({ polisa })} />
        </Field>
      )}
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
        icon={poprawiana ? undefined : Plus}
        className="mt-6 max-w-36"
        // Any payout counts as the insurer's decision.
        disabled={!readMoney(draft.kwota) || isImpossible || isBlocked('wyplata')}
        onClick={save}
      >
        {t(poprawiana ? 'zapisz' : 'dodaj')}
      </Button>
      {poprawiana && (
        <Button size="lg" variant="ghost" className="mt-6 max-w-36" onClick={() => dropDraft('payout', drafts.payout)}>
          {translate('common.cancel')}
        </Button>
      )}
    </div>
  )
}
