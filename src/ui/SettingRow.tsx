import { type ReactNode, useId } from 'react'
import { classes } from './classes'
import { FieldContext } from './fieldTies'

interface Props {
  title: ReactNode
  text?: ReactNode
  /** A switch, a choice or a button. An input there is named by the title. */
  control?: ReactNode
  className?: string
  /** What belongs to the setting, below it. */
  children?: ReactNode
}

/** One setting. Rows that follow each other are parted by a line. */
export function SettingRow({ title, text, control, className, children }: Props) {
  const id = useId()
  const ties = {
    inputId: id,
    labelId: `${id}-label`,
    noteId: text ? `${id}-note` : undefined,
    invalid: false,
    required: false,
  }

  return (
    <div className={classes('border-b py-3 last:border-b-0 last:pb-0', className)}>
      <div className="flex flex-wrap items-center gap-x-6 gap-y-2">
        <div className="min-w-0 flex-1 basis-48">
          <label id={ties.labelId} htmlFor={id} className="font-medium">
            {title}
          </label>
          {text && (
            <p id={ties.noteId} className="max-w-prose text-sm text-muted">
              {text}
            </p>
          )}
        </div>
        {control && (
          <div className="flex max-w-full items-center gap-2">
            <FieldContext value={ties}>{control}</FieldContext>
          </div>
        )}
      </div>
      {children && <div className="mt-3">{children}</div>}
    </div>
  )
}
