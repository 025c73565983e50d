import { type ComponentProps, type KeyboardEvent, type ReactNode, useState } from 'react'
import { longestText } from '@/core/limits/textLimits'
import { classes } from './classes'
import { tellExcess, useInputTies } from './fieldTies'
import { goOnAtEnd, isSendKey } from './longText'

export interface TextareaProps extends Omit<ComponentProps<'textarea'>, 'value' | 'onChange'> {
  value: string | null | undefined
  onChange?: (text: string) => void
  /** Grows with its text from `rows` up to half the screen. */
  autoGrow?: boolean
  /** An icon button in the lower right corner. */
  end?: ReactNode
  invalid?: boolean
  /** What the record takes. A longer text stays whole, but main buttons lead to it instead of saving. */
  longest?: number
}

/** Enter alone begins a line here, so the form that any other field sends with it takes Ctrl or Cmd as well. */
function sendForm(event: KeyboardEvent<HTMLTextAreaElement>) {
  if (isSendKey(event)) event.currentTarget.form?.querySelector<HTMLElement>('[type=submit]')?.click()
}

/** `className` goes to the frame, everything else to the text area itself. */
export function Textarea({
  value,
  onChange,
  onBlur,
  onFocus,
  onKeyDown = sendForm,
  autoGrow,
  end,
  invalid,
  longest = longestText,
  rows = 3,
  className,
  ...area
}: TextareaProps) {
  const text = value ?? ''
  // What was longer already may stay so.
  const [opened] = useState(text.length)
  const excess = text.length - Math.max(longest, opened)
  const ties = useInputTies(invalid || excess > 0)

  return (
    <div data-text={autoGrow ? text : undefined} className={classes('input input-area', className)}>
      <textarea
        {...ties}
        {...area}
        data-excess={excess > 0 ? excess : undefined}
        rows={rows}
        value={text}
        onFocus={(event) => {
          goOnAtEnd(event)
          onFocus?.(event)
        }}
        onKeyDown={onKeyDown}
        onChange={(event) => onChange?.(event.target.value)}
        // Some save on leaving.
        onBlur={onBlur && ((event) => tellExcess(event.currentTarget) || onBlur(event))}
      />
      {end && <div className="input-corner">{end}</div>}
    </div>
  )
}
