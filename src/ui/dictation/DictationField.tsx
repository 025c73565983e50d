import type { ReactNode } from 'react'
import { classes } from '../classes'
import { MicToggle } from './MicToggle'
import { type FieldDictation, useFieldDictation } from './useFieldDictation'

interface Props extends FieldDictation {
  /** One `TextInput` or `Textarea`. */
  children: ReactNode
  disabled?: boolean
  className?: string
}

/** Puts a microphone into the frame of an input, and the words still being heard below it. */
export function DictationField({ children, disabled, className, ...field }: Props) {
  const voice = useFieldDictation(field)

  return (
    <div className={classes('min-w-0', className)}>
      <div className="dictation-field">
        {children}
        <MicToggle voice={voice} size="sm" disabled={disabled && !voice.isListening} />
      </div>
      {voice.interimText && <p className="mt-1 text-sm text-muted italic">{voice.interimText}</p>}
    </div>
  )
}
