import { CircleAlert } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { classes } from './classes'
import { FieldContext } from './fieldTies'

interface Props {
  label?: ReactNode
  hint?: ReactNode
  /** One sentence that says what to do. It takes the place of the hint. */
  error?: string | false | null
  required?: boolean
  /** Takes the whole row of a `FormGrid`. */
  full?: boolean
  /** Small buttons at the right end of the label. */
  actions?: ReactNode
  /** The id of the input, where something else must find it. */
  id?: string
  className?: string
  children: ReactNode
}

/** Label, hint and error of the one input inside it, tied to it for screen readers. */
export function Field({ label, hint, error, required = false, full, actions, id, className, children }: Props) {
  const ownId = useId()
  const ties = {
    inputId: id ?? ownId,
    labelId: label ? `${ownId}-label` : undefined,
    noteId: error || hint ? `${ownId}-note` : undefined,
    invalid: Boolean(error),
    required,
  }

  return (
    <div className={classes('flex min-w-0 flex-col gap-1.25', full && 'col-span-full', className)}>
      {(label || actions) && (
        <div className="flex items-center gap-1 text-sm font-medium text-soft">
          <label id={ties.labelId} htmlFor={ties.inputId}>
            {label}
          </label>
          {required && (
            <span aria-hidden className="text-danger-text">
              *
            </span>
          )}
          {actions && <div className="-my-1.25 ml-auto flex items-center gap-1">{actions}</div>}
        </div>
      )}
      <FieldContext value={ties}>{children}</FieldContext>
      {error ? (
        <p id={ties.noteId} role="alert" className="flex gap-1.25 text-xs text-danger-text">
          <CircleAlert size={14} className="mt-px" />
          {error}
        </p>
      ) : (
        hint && (
          <p id={ties.noteId} className="caption">
            {hint}
          </p>
        )
      )}
    </div>
  )
}
