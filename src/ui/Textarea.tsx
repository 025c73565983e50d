import type { ComponentProps, ReactNode } from 'react'
import { classes } from './classes'
import { useInputTies } from './fieldTies'

export interface TextareaProps extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> {
  value: string | null | undefined
  onChange?: (text: string) => void
  /** Grows with its text from `rows` up to half the screen. */
  autoGrow?: boolean
  /** An icon button in the lower right corner. */
  end?: ReactNode
  invalid?: boolean
}

/** `className` goes to the frame, everything else to the text area itself. */
export function Textarea({ value, onChange, autoGrow, end, invalid, rows = 3, className, ...area }: TextareaProps) {
  const ties = useInputTies(invalid)
  const text = value ?? ''

  return (
    <div data-text={autoGrow ? text : undefined} className={classes('input input-area', className)}>
      <textarea {...ties} {...area} rows={rows} value={text} onChange={(event) => onChange?.(event.target.value)} />
      {end && <div className="input-corner">{end}</div>}
    </div>
  )
}
