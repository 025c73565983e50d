import type { WniosekAgenta } from '@/core/records/agentRequest'
import { appendDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { DictationField } from '@/ui/dictation/DictationField'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

export type OsobaAgenta = Pick<WniosekAgenta, 'imie' | 'nazwisko' | 'email' | 'telefon'>

export const pustaOsobaAgenta: OsobaAgenta = { imie: '', nazwisko: '', email: '', telefon: '' }

interface PersonField {
  name: keyof OsobaAgenta
  labelKey: string
  type?: 'email' | 'tel'
  tryb: TrybDyktowania
  required?: true
}

const fields: readonly PersonField[] = [
  { name: 'imie', labelKey: 'agenciStruktury.imie', tryb: 'imie', required: true },
  { name: 'nazwisko', labelKey: 'agenciStruktury.nazwisko', tryb: 'imie' },
  { name: 'email', labelKey: 'agenciStruktury.email', type: 'email', tryb: 'email', required: true },
  { name: 'telefon', labelKey: 'agenciStruktury.telefon', type: 'tel', tryb: 'telefon' },
]

interface Props {
  value: OsobaAgenta
  onChange: (change: (person: OsobaAgenta) => OsobaAgenta) => void
  disabled?: boolean
}

/** Who the new agent is. It stands in a form, which checks what is required. */
export function FormularzOsobyAgenta({ value, onChange, disabled }: Props) {
  const { t } = useText()
  return (
    <FormGrid>
      {fields.map(({ name, labelKey, type, tryb, required }) => {
        const longest = name === 'email' ? 120 : 80
        const set = (change: (typed: string) => string) =>
          onChange((person) => ({ ...person, [name]: change(person[name]) }))
        return (
          <Field key={name} label={t(labelKey)} required={required}>
            <DictationField
              tryb={tryb}
              disabled={disabled}
              onTekst={(spoken) => set((typed) => appendDictation(typed, spoken, tryb, longest))}
            >
              <TextInput
                type={type}
                required={required}
                disabled={disabled}
                maxLength={longest}
                value={value[name]}
                onChange={(typed) => set(() => typed)}
              />
            </DictationField>
          </Field>
        )
      })}
    </FormGrid>
  )
}
