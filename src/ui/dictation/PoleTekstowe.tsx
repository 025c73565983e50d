import type { ComponentProps } from 'react'
import { appendDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { DictationField } from './DictationField'
import { Field } from '../Field'
import { Textarea } from '../Textarea'
import { TextInput } from '../TextInput'
import { useText } from '../useText'

interface Props extends Omit<ComponentProps<typeof Field>, 'label' | 'children'> {
  etykieta?: string
  value: string | null | undefined
  onChange: (text: string) => void
  /** Above 0 it is a text area of that many rows. */
  wiersze?: number
  tryb?: TrybDyktowania
  /** How far dictation fills it. What is typed or pasted stays whole. */
  max?: number
  /** For a record that holds no more: the field ends there, and says so. */
  maxLength?: number
  /** As with `Textarea`: typed text stays whole, and is not saved. */
  longest?: number
  podpowiedz?: string
  /** The id of a `datalist` with suggestions, for a single line. */
  lista?: string
  disabled?: boolean
  readOnly?: boolean
  autoFocus?: boolean
  onBlur?: () => void
  /** For a single line: what Enter does there, instead of sending the form around it. */
  onEnter?: () => void
}

const phoneKeyboards: Partial<Record<TrybDyktowania, ComponentProps<'input'>['inputMode']>> = {
  telefon: 'tel',
  email: 'email',
  liczba: 'decimal',
  pesel: 'numeric',
  nip: 'numeric',
}

/** A labelled text field that can be typed in or dictated to. */
export function PoleTekstowe({
  etykieta,
  value,
  onChange,
  wiersze = 0,
  tryb = 'tekst',
  maxLength,
  longest,
  max = maxLength ?? 2000,
  podpowiedz,
  lista,
  disabled,
  readOnly,
  autoFocus,
  onBlur,
  onEnter,
  ...field
}: Props) {
  const input = { value, onChange, onBlur, disabled, readOnly, autoFocus, maxLength, placeholder: podpowiedz }
  const { t } = useText('kit')
  const isFull = maxLength !== undefined && (value?.length ?? 0) >= maxLength
  const name = etykieta ? undefined : podpowiedz

  return (
    <Field label={etykieta} {...field} hint={isFull ? t('fieldFull', { n: maxLength }) : field.hint}>
      <DictationField
        tryb={tryb}
        disabled={disabled || readOnly}
        onTekst={(spoken) => onChange(appendDictation(value, spoken, tryb, max))}
      >
        {wiersze > 0 ? (
          <Textarea {...input} longest={longest} aria-label={name} rows={wiersze} />
        ) : (
          <TextInput {...input} aria-label={name} list={lista} inputMode={phoneKeyboards[tryb]} onEnter={onEnter} />
        )}
      </DictationField>
    </Field>
  )
}
