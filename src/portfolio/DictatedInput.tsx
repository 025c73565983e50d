import { appendDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { DictationField } from '@/ui/dictation/DictationField'
import { Textarea } from '@/ui/Textarea'
import { TextInput, type TextInputProps } from '@/ui/TextInput'

interface Props extends Omit<TextInputProps, 'value' | 'onChange' | 'max' | 'ref'> {
  value: string | undefined
  onChange: (text: string) => void
  tryb: TrybDyktowania
  /** Cuts what is spoken. What is typed has no limit. */
  max: number
  /** Makes it a text area. */
  rows?: number
}

/** The fields of a client and his policies. Inside a `Field`, or with an `aria-label`. */
export function DictatedInput({ value = '', onChange, tryb, max, rows, className, ...input }: Props) {
  return (
    <DictationField
      tryb={tryb}
      className={className}
      onTekst={(spoken) => onChange(appendDictation(value, spoken, tryb, max))}
    >
      {rows ? (
        <Textarea autoGrow rows={rows} value={value} onChange={onChange} placeholder={input.placeholder} />
      ) : (
        <TextInput {...input} value={value} onChange={onChange} />
      )}
    </DictationField>
  )
}
