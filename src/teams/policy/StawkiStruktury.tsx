/*
 * Lets a structure's policy either leave commission rates to everyone or fix them all in one set.
 * The component keeps no state: the radio group shows whether value is null, and both that choice
 * and every edited rate go up through onChange as a whole new value. Rates stay texts here, so an
 * unfinished one can stand in its field, marked invalid, until it is completed.
 */
import { Percent } from 'lucide-react'
import { appendDictation } from '@/core/ai/dictatedText'
import { grupyStawekProwizji, normalizeRateText } from '@/core/people/structurePolicy'
import type { StawkiProwizji } from '@/core/records/organization'
import type { FinancialPreferences } from '@/core/records/user'
import { Card } from '@/ui/Card'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { RadioGroup } from '@/ui/RadioGroup'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { stawkiStartowePolityki } from './structurePolicyForm'

interface Props {
  /**
   * Null means that each person keeps their own rates, and then no rate field is drawn.
   */
  value: StawkiProwizji | null
  /**
   * Comes back when the choice is switched off and on again; starting is used only if this is null
   * too.
   */
  stored: StawkiProwizji | null
  starting?: FinancialPreferences
  disabled: boolean
  onChange: (rates: StawkiProwizji | null) => void
}

/**
 * In characters, the separator included: '12,3456789' is cut to '12,3456'.
 */
const longestRate = 7

/** The commission rates of everybody in the structure, where the director sets them. */
export function StawkiStruktury({ value, stored, starting, disabled, onChange }: Props) {
  const { t } = useText('strukturaUstawienia')
  const { t: full } = useText()

  return (
    <Card icon={Percent} title={t('tytulStawki')} text={t('opisStawki')}>
      <div role="group" aria-label={t('tytulStawki')}>
        <RadioGroup
          options={[
            { value: 'kazdy', label: t('stawkiKazdy') },
            { value: 'dyrektor', label: t('stawkiDyrektor') },
          ]}
          value={value ? 'dyrektor' : 'kazdy'}
          disabled={disabled}
          onChange={(who) =>
            onChange(who === 'dyrektor' ? (value ?? stored ?? stawkiStartowePolityki(starting)) : null)
          }
        />
      </div>
      {value &&
        grupyStawekProwizji.map(({ key, labelKey, fields }) => (
          <fieldset key={key} className="mt-4">
            <legend className="mb-2 font-medium">{full(labelKey)}</legend>
            <FormGrid columns={4}>
              {fields.map(({ field, labelKey: rateKey }) => {
                // Typing and dictation both pass through here, so neither can bring in other
                // characters: '12,5 %' becomes '12,5'. The other rates are copied from the value
                // of this render.
                const set = (text: string) =>
                  onChange({ ...value, [field]: text.replace(/[^\d.,]/g, '').slice(0, longestRate) })
                return (
                  <Field key={field} label={full(rateKey)}>
                    <DictationField
                      tryb="liczba"
                      disabled={disabled}
                      onTekst={(spoken) => set(appendDictation(value[field], spoken, 'liczba'))}
                    >
                      <TextInput
                        inputMode="decimal"
                        unit="%"
                        disabled={disabled}
                        invalid={normalizeRateText(value[field]) === null}
                        value={value[field]}
                        onChange={set}
                      />
                    </DictationField>
                  </Field>
                )
              })}
            </FormGrid>
          </fieldset>
        ))}
    </Card>
  )
}
