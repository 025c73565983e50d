/*
 * Shows a label as a coloured dot and a name that is cut short when space is tight, with an
 * optional button to take it off.
 */
import { X } from 'lucide-react'
import type { LeadLabel } from '@/core/records/user'
import { Dot } from '@/ui/Dot'
import { useText } from '@/ui/useText'

interface Props {
  /**
   * No id is needed, so a label that has not been saved yet can be previewed.
   */
  label: Omit<LeadLabel, 'id'>
  /**
   * Without it the chip is plain text with no button.
   */
  onRemove?: () => unknown
}

export function LeadLabelChip({ label, onRemove }: Props) {
  const { t } = useText()
  const removal = t('labels.removeFromClient', { name: label.name })
  return (
    <span className="caption inline-flex min-w-0 items-center gap-1.25">
      <Dot color={label.color} />
      <span className="truncate">{label.name}</span>
      {onRemove && (
        <button
          type="button"
          title={removal}
          aria-label={removal}
          onClick={onRemove}
          className="-ml-1 flex-none rounded-sm p-0.5 text-faint -outline-offset-2 hover:text-text narrow:hidden touch:hidden"
        >
          <X size={12} />
        </button>
      )}
    </span>
  )
}
