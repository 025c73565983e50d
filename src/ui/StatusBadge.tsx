import { statusLabel, statusSprzedana } from '@/core/leads/leadVocabulary'
import { classes } from './classes'
import { useText } from './useText'

const statusLooks = new Map([
  ['Nowy', { badge: 'bg-new-bg text-new-fg', row: 'new' }],
  ['W obsłudze', { badge: 'bg-handling-bg text-handling-fg', row: 'handling' }],
  ['Kontakt', { badge: 'bg-contact-bg text-contact-fg', row: 'contact' }],
  ['Brak kontaktu', { badge: 'bg-nocontact-bg text-nocontact-fg', row: 'nocontact' }],
  ['Umówiony', { badge: 'bg-meeting-bg text-meeting-fg', row: 'meeting' }],
  ['Spotkanie odbyte', { badge: 'bg-met-bg text-met-fg', row: 'met' }],
  [statusSprzedana, { badge: 'bg-sold-bg text-sold-fg', row: 'sold' }],
  ['Niezainteresowany', { badge: 'bg-lost-bg text-lost-fg', row: 'lost' }],
  ['NIESTANDARDOWY', { badge: 'bg-custom-bg text-custom-fg', row: 'custom' }],
])

/** The `tint` of a `ListRow` for a lead in this status. */
export function statusTint(status: string | null | undefined): string | undefined {
  const look = statusLooks.get(status ?? '')
  return look && `var(--color-${look.row}-row)`
}

interface Props {
  /** As the lead stores it. */
  status: string | null | undefined
  /** Shown instead of the status's own label. */
  label?: string
  className?: string
}

export function StatusBadge({ status, label, className }: Props) {
  const { t } = useText()
  if (!status) return null
  return (
    <span
      className={classes(
        'inline-block h-5 max-w-full flex-none truncate rounded-full px-2 align-middle text-xs leading-5 font-medium',
        statusLooks.get(status)?.badge ?? 'bg-other-bg text-other-fg',
        className,
      )}
    >
      {label ?? statusLabel(status, t)}
    </span>
  )
}
