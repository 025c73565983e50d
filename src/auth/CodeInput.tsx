import { TextInput, type TextInputProps } from '@/ui/TextInput'
import { normalizeCodeDigits } from './authCodes'

interface Props extends TextInputProps {
  onChange: (digits: string) => void
}

/** A one-time code. What is pasted replaces the whole field. */
export function CodeInput({ onChange, ...input }: Props) {
  return (
    <TextInput
      size="touch"
      inputMode="numeric"
      autoComplete="one-time-code"
      placeholder="000000"
      className="num *:text-center *:text-xl *:font-medium *:tracking-[0.3em]"
      {...input}
      onChange={(text) => onChange(normalizeCodeDigits(text))}
      onPaste={(event) => {
        event.preventDefault()
        onChange(normalizeCodeDigits(event.clipboardData.getData('text')))
      }}
    />
  )
}
