import { Checkbox } from '@/ui/Checkbox'
import { toggled } from '@/ui/option'
import { useText } from '@/ui/useText'
import type { OtherRecordItem } from './otherRecordItems'

interface Props {
  items: readonly OtherRecordItem[]
  chosen: readonly string[]
  onChoose: (ids: string[]) => void
}

/** Families share numbers, so nothing is ticked by itself. */
export function OtherRecordsFields({ items, chosen, onChoose }: Props) {
  const { t } = useText()
  return (
    <div role="group" aria-label={t('gdpr.others')} className="flex flex-col gap-2">
      <p className="font-medium">{t('gdpr.others')}</p>
      <div className="flex max-h-60 flex-col items-start gap-2 overflow-y-auto touch:gap-0">
        {items.map(({ id, label, hint }) => (
          <Checkbox
            key={id}
            label={label}
            hint={hint}
            checked={chosen.includes(id)}
            onChange={() => onChoose(toggled(chosen, id))}
          />
        ))}
      </div>
      <p className="caption">{t('gdpr.othersHint')}</p>
    </div>
  )
}
