import { Trophy } from 'lucide-react'
import { useDeferredValue, useState } from 'react'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { hasContactConsent } from '@/core/leads/consents'
import { listaTowarzystw, opcjaInne } from '@/core/policies/insurers'
import { czestotliwosciPlatnosci, plateBesideProduct, policyTitle } from '@/core/policies/policies'
import {
  getSoldCategories,
  policyCategoryIds,
  policyCategoryLabel,
  type SalesPreferences,
} from '@/core/policies/policyCategories'
import { lastDayOf } from '@/core/policies/renewals'
import { translate, withColon } from '@/core/texts/text'
import { isIsoDay } from '@/core/time/days'
import { dataPL } from '@/core/time/formatDates'
import { birthDay } from '@/core/time/readTimes'
import { dzisIso } from '@/core/time/today'
import type { Lead } from '@/core/records/lead'
import type { PolicyCategoryId } from '@/core/records/policy'
import type { SaleDetails } from '@/core/records/sale'
import { Banner } from '@/ui/Banner'
import { Checkbox } from '@/ui/Checkbox'
import { ChipGroup } from '@/ui/ChipGroup'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { guideDemoId } from '../list/guideSamples'
import { ConsentQuestion } from './ConsentQuestion'
import { renewedBySale, storedSince } from './saleChanges'
import {
  annualTotal,
  categoryChoice,
  newSaleForm,
  saleDetailsOf,
  type SaleErrors,
  saleErrors,
  type SaleForm,
  withEndDate,
} from './saleForm'

interface Props {
  /** As he was when the window opened. */
  lead: Lead
  leadNow?: Lead
  rowPreferences: SalesPreferences
  /** Closes the window once the sale is stored. */
  onConfirm: (leadId: string, sale: SaleDetails, openedAt: string) => unknown
  onClose: () => void
}

export function SalesSuccessModal({ lead, leadNow = lead, rowPreferences, onConfirm, onClose }: Props) {
  const { t } = useText()
  const soldCategories = getSoldCategories(rowPreferences)
  const kind = lead.id === guideDemoId ? null : 'sale'
  const [form, setForm, draft] = useDraft(kind, lead.id, (_, begunAt) => newSaleForm(soldCategories, dzisIso(begunAt)))
  const [showsErrors, setShowsErrors] = useState(false)
  const [isSending, setIsSending] = useState(false)
  const change = (values: Partial<SaleForm>) => setForm((old) => withEndDate({ ...old, ...values }, lead.birthdate))
  const errors = saleErrors(form)
  const sale = Object.values(errors).some(Boolean) ? null : saleDetailsOf(form)
  // For a large fleet it takes longer than a key press may.
  const shownSale = useDeferredValue(sale)
  const renewed = shownSale && namesOfRenewed(lead, shownSale)
  // On another device, while this window was open. Its own sale stands there a moment before it closes.
  const storedElsewhere = shownSale && !isSending ? storedSince(leadNow, shownSale, draft.begunAt, true) : []
  const part = { form, change, errors: showsErrors ? errors : {} }

  async function submit() {
    setShowsErrors(true)
    if (!sale) return
    const renewsNothing = form.notRenewed === namesOfRenewed(lead, sale)
    setIsSending(true)
    await onConfirm(lead.id, { ...sale, renewsNothing }, draft.begunAt)
    setIsSending(false)
  }

  return (
    <Dialog
      size="lg"
      icon={Trophy}
      title={t('lead.salesCongrats')}
      subtitle={`${withColon(t('lead.salesFor'))} ${lead.name ?? ''}`}
      needsConnection
      draft={draft}
      submitLabel={t('lead.salesConfirm')}
      onSubmit={submit}
      onClose={onClose}
      footerNote={
        storedElsewhere.length > 0 ? (
          <Banner tone="warning">
            {t('sek.SalesSuccessModal.juzZapisana', { polisa: storedElsewhere.map(policyTitle).join(', ') })}
          </Banner>
        ) : (
          renewed && (
            <Checkbox
              label={`${withColon(t('sek.SalesSuccessModal.odnawia'))} ${renewed}`}
              checked={form.notRenewed !== renewed}
              onChange={(isRenewal) => change({ notRenewed: isRenewal ? undefined : renewed })}
            />
          )
        )
      }
    >
      <Premium {...part} />
      <Category {...part} soldCategories={soldCategories} />
      <Product {...part} />
      <Duration {...part} knowsBirthdate={isIsoDay(birthDay(lead.birthdate))} />
      <FormGrid>
        <PoleTekstowe
          etykieta={t('lead.salesPolicyNumber')}
          podpowiedz={t('lead.salesPolicyPlaceholder')}
          tryb="krotkie"
          max={60}
          value={form.policyNumber}
          onChange={(policyNumber) => change({ policyNumber })}
        />
        <PoleTekstowe
          etykieta={t('lead.salesNote')}
          podpowiedz={t('lead.salesNotePlaceholder')}
          max={1000}
          value={form.note}
          onChange={(note) => change({ note })}
        />
      </FormGrid>
      {!hasContactConsent(lead) && (
        <ConsentQuestion answer={form.consent} onChange={(consent) => change({ consent })} />
      )}
    </Dialog>
  )
}

/** One policy may renew a whole fleet. */
const mostNamed = 2

function namesOfRenewed(lead: Lead, sale: SaleDetails): string {
  const policies = renewedBySale(lead, sale)
  const names = policies.slice(0, mostNamed).map((policy) => {
    const { insurer, product, policyCategory } = policy
    const title = [insurer, product || policyCategoryLabel(policyCategory), plateBesideProduct(policy)]
    const polisa = title.filter(Boolean).join(' ')
    return translate('sek.SalesSuccessModal.polisaDo', { polisa, data: dataPL(lastDayOf(policy)) })
  })
  const others = policies.length - names.length
  return [...names, others > 0 && `+${others}`].filter(Boolean).join('; ')
}

interface PartProps {
  form: SaleForm
  errors: SaleErrors
  change: (values: Partial<SaleForm>) => void
}

function rhythmOf({ frequency }: SaleForm): string | undefined {
  return czestotliwosciPlatnosci.find(({ id }) => id === frequency)?.etykieta.toLowerCase()
}

function Premium({ form, errors, change }: PartProps) {
  const { t } = useText()
  const waluta = t('dashboard.currency')
  const frequencies = czestotliwosciPlatnosci.map(({ id, etykieta }) => ({ value: id, label: etykieta }))

  return (
    <div className="flex flex-col gap-2">
      <Field
        required
        label={`${t('sek.SalesSuccessModal.skladkaWaluta', { waluta })} ${rhythmOf(form)}`}
        error={errors.amount}
      >
        <div className="flex items-center gap-4">
          <TextInput
            className="w-40 flex-none"
            inputMode="decimal"
            placeholder={t('sek.SalesSuccessModal.np150')}
            value={form.amount}
            onChange={(amount) => change({ amount })}
          />
          {form.amount && (
            <p aria-live="polite" className="num font-semibold text-success-text">
              {withColon(t('lead.salesAnnually'))} {formatMoney(annualTotal(form))}
            </p>
          )}
        </div>
      </Field>
      <ChipGroup
        label={t('sek.SalesSuccessModal.czestotliwosc')}
        options={frequencies}
        value={form.frequency}
        onChange={(frequency) => change({ frequency, isFrequencyPressed: true })}
      />
    </div>
  )
}

const allCategories = 'all'

function Category({ form, change, soldCategories }: PartProps & { soldCategories: readonly PolicyCategoryId[] }) {
  const { t } = useText()
  const [showsAll, setShowsAll] = useState(false)
  /** The kind has changed how often a premium already typed is paid. */
  const [isReplaced, setIsReplaced] = useState(false)
  const offered = showsAll ? policyCategoryIds : soldCategories
  const options = offered.map((value) => ({ value, label: policyCategoryLabel(value, t) }))
  const more = { value: allCategories, label: t('policyLines.otherCategory') } as const

  function choose(category: PolicyCategoryId) {
    const choice = categoryChoice(category, form)
    setIsReplaced(form.amount !== '' && choice.frequency !== form.frequency)
    change(choice)
  }

  return (
    <Field
      label={t('sek.SalesSuccessModal.rodzajUbezpieczenia')}
      hint={
        isReplaced &&
        !form.isFrequencyPressed && (
          <span role="status" className="text-warning-text">
            {t('sek.SalesSuccessModal.rytmZmieniony', { rytm: rhythmOf(form) })}
          </span>
        )
      }
    >
      <ChipGroup
        options={offered.length < policyCategoryIds.length ? [...options, more] : options}
        value={form.category}
        onChange={(chosen: PolicyCategoryId | typeof allCategories) =>
          chosen === allCategories ? setShowsAll(true) : choose(chosen)
        }
      />
    </Field>
  )
}

function Product({ form, errors, change }: PartProps) {
  const { t } = useText()
  const insurers = listaTowarzystw().map((name) => ({ value: name, label: name }))
  const otherName = t('sek.SalesSuccessModal.nazwaTowarzystwa')
  const productHint = form.category
    ? t('sek.SalesSuccessModal.np', { p0: policyCategoryLabel(form.category, t) })
    : t('sek.SalesSuccessModal.nazwaProduktuOpcjonalnie')

  return (
    <FormGrid>
      <div className="flex flex-col gap-2">
        <Field required label={t('lead.salesInsurer')} error={errors.insurer}>
          <Select
            placeholder={t('sek.SalesSuccessModal.wybierz')}
            options={[...insurers, { value: opcjaInne, label: t('sek.SalesSuccessModal.inneWpisze') }]}
            value={form.insurer}
            onChange={(insurer) => change({ insurer })}
          />
        </Field>
        {form.insurer === opcjaInne && (
          <Field error={errors.otherInsurer}>
            <TextInput
              autoFocus
              aria-label={otherName}
              placeholder={otherName}
              value={form.otherInsurer}
              onChange={(otherInsurer) => change({ otherInsurer })}
            />
          </Field>
        )}
      </div>
      <PoleTekstowe
        etykieta={t('lead.salesProduct')}
        podpowiedz={productHint}
        tryb="krotkie"
        max={120}
        value={form.product}
        onChange={(product) => change({ product })}
      />
    </FormGrid>
  )
}

const usualYears = [1, 5, 10, 20]

function Duration({ form, errors, change, knowsBirthdate }: PartProps & { knowsBirthdate: boolean }) {
  const { t } = useText()
  const years = usualYears.map((count) => ({
    value: count,
    label: `${count} ${count === 1 ? t('sek.SalesSuccessModal.rok') : t('lead.salesYear')}`,
  }))

  return (
    <FormGrid>
      <Field label={t('lead.salesDuration')}>
        <ChipGroup
          className="min-h-9 items-center"
          options={years}
          value={typeof form.duration === 'number' ? form.duration : null}
          onChange={(duration) => change({ duration, age: '' })}
        />
      </Field>
      <Field
        label={t('lead.salesToAge')}
        hint={form.duration === 'age' && !knowsBirthdate && t('sek.SalesSuccessModal.brakDatyUrodzenia')}
      >
        <TextInput
          inputMode="numeric"
          maxLength={3}
          placeholder="?"
          value={form.age}
          onChange={(age) => change({ duration: 'age', age: age.replace(/\D/g, '') })}
        />
      </Field>
      <Field required label={t('lead.salesStart')} error={errors.startDate}>
        <DateInput value={form.startDate} onChange={(startDate) => change({ startDate })} />
      </Field>
      <Field required label={t('lead.salesEnd')} error={errors.endDate}>
        <DateInput value={form.endDate} onChange={(endDate) => change({ duration: 'manual', age: '', endDate })} />
      </Field>
    </FormGrid>
  )
}
