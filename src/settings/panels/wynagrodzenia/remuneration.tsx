/*
 * Edits the user's commission rates and service fee as one form saved by a button. Only fields the
 * user has touched are held as a draft; what is shown is layered from the stored profile, that
 * draft and the rates imposed by the structure. storedForm both validates and converts each text,
 * so the field errors, the submit check and the written values follow the same rule.
 */
import { Calculator, Lock } from 'lucide-react'
import type { SubmitEvent } from 'react'
import { userPath } from '@/core/database/paths'
import { readMoney } from '@/core/amounts/readAmounts'
import type { FinancialPreferences } from '@/core/records/user'
import { getImposedCommissionRates, getStructureName, normalizeRateText } from '@/core/people/structurePolicy'
import { db, updateDocument } from '@/platform/database'
import { grupyStawekProwizji } from '@/core/people/structurePolicy'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { focusFirstError } from '@/ui/fieldTies'
import { FormGrid } from '@/ui/FormGrid'
import { StoredFields } from '@/ui/StoredFields'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import type { SettingsPanel, SettingsProps } from '../../settingsPanel'

type Name = keyof FinancialPreferences

const fee = 'portfolioServiceFee'

/** The decimal text to store, or null when the typed one is no rate or amount. An empty field is 0. */
function storedForm(name: string, typed = ''): string | null {
  // Blank or whitespace text is settled before any parsing, so clearing a field is a valid way to
  // set 0.
  if (!typed.trim()) return '0'
  // Everything except the fee is a percentage rate and follows the structure policy's own
  // normalisation.
  if (name !== fee) return normalizeRateText(typed)
  const amount = readMoney(typed)
  // Zero is allowed and a negative fee is not. The number goes back to text because these
  // preferences are kept as strings.
  return amount !== null && amount >= 0 ? String(amount) : null
}

function Remuneration({ user, orgData, setAiToast }: SettingsProps) {
  const { t } = useText()
  const [typed, setTyped] = useDraft<FinancialPreferences>(null, '', {})
  const [isSaving, run] = useBusy()
  const imposed: FinancialPreferences | null = getImposedCommissionRates(orgData)
  // The order matters: typed text covers the stored value, and an imposed rate covers both. With
  // 10 stored, 12 typed and 8 imposed, the field shows 8.
  const shown = { ...user.financialPreferences, ...typed, ...imposed }
  // Dotted paths name single rates, so the update is aimed at the touched ones and not at the
  // whole financialPreferences object. A null here marks text that can't be stored.
  const changes = Object.entries(typed).map(([name, text]) => [`financialPreferences.${name}`, storedForm(name, text)])

  // Clearing the draft on success empties the changes, which disables the button and lets the
  // profile's values show again. After a failure the typed text stays for another try.
  function store() {
    return updateDocument(db, userPath(user.uid), Object.fromEntries(changes)).then(
      () => {
        setTyped({})
        setAiToast({ type: 'success', message: t('settings.salarySaved') })
      },
      () => setAiToast({ type: 'error', message: t('sek.SettingsView.nieUdaloSieZapisacUstawienia') }),
    )
  }

  // One invalid field holds back the whole save, and focus moves to the first error. This keeps
  // null from reaching the database.
  function submit(event: SubmitEvent<HTMLFormElement>) {
    event.preventDefault()
    if (changes.some(([, value]) => value === null)) focusFirstError(event.currentTarget)
    else void run(store)
  }

  // An untouched field has no typed text, which storedForm reads as 0, so an error can appear only
  // where the user has typed. Just the rates that the structure really sets are locked; the others
  // stay editable.
  function field(name: Name, label: string) {
    const [unit, error] =
      name === fee ? [t('dashboard.currency'), t('settings.salaryFeeInvalid')] : ['%', t('settings.salaryRateInvalid')]
    return (
      <Field key={name} label={label} error={storedForm(name, typed[name]) === null ? error : undefined}>
        <TextInput
          inputMode="decimal"
          unit={unit}
          disabled={imposed?.[name] !== undefined}
          value={shown[name] ?? '0'}
          onChange={(text) => setTyped({ ...typed, [name]: text })}
        />
      </Field>
    )
  }

  return (
    <Card icon={Calculator} title={t('settings.salaryTitle')} text={t('settings.salaryDesc')}>
      <form noValidate onSubmit={submit}>
        <StoredFields isStoring={isSaving} className="space-y-5">
          {imposed && (
            <Banner icon={Lock}>{t('strukturaUstawienia.blokadaOchrona', { nazwa: getStructureName(orgData) })}</Banner>
          )}
          {grupyStawekProwizji.map(({ key, labelKey, fields }) => (
            <fieldset key={key}>
              <legend className="mb-2 font-medium">{t(labelKey)}</legend>
              <FormGrid columns={4}>{fields.map((rate) => field(rate.field, t(rate.labelKey)))}</FormGrid>
            </fieldset>
          ))}
          <FormGrid>{field(fee, t('settings.salaryFee'))}</FormGrid>
          <div className="flex justify-end">
            <Button type="submit" variant="primary" busy={isSaving} disabled={changes.length === 0}>
              {t('settings.salarySave')}
            </Button>
          </div>
        </StoredFields>
      </form>
    </Card>
  )
}

export default { order: 10, Panel: Remuneration } satisfies SettingsPanel
