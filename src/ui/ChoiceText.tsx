import type { ReactNode } from 'react'

interface Props {
  id: string
  label: ReactNode
  hint?: ReactNode
}

/** The words beside a checkbox or a switch. */
export function ChoiceText({ id, label, hint }: Props) {
  return (
    <span className="min-w-0">
      <span id={`${id}-label`}>{label}</span>
      {hint && (
        <span id={`${id}-hint`} className="caption block">
          {hint}
        </span>
      )}
    </span>
  )
}

/** The attributes by which the input is named and described by those words. */
export function choiceTies({ id, hint }: Omit<Props, 'label'>) {
  return { 'aria-labelledby': `${id}-label`, 'aria-describedby': hint ? `${id}-hint` : undefined }
}
