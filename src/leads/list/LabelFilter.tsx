/*
 * Offers the user's labels as a tick filter, matching by label id while showing name and colour.
 */
import { Tag } from 'lucide-react'
import type { LeadLabel } from '@/core/records/user'
import { useText } from '@/ui/useText'
import { listAnchors } from '../guideAnchors'
import type { ChangeFilters } from './listFilters'
import { TickFilter } from './TickFilter'

interface Props {
  labels: readonly LeadLabel[]
  labelFilter: string[]
  onChange: ChangeFilters
}

export function LabelFilter({ labels, labelFilter, onChange }: Props) {
  const { t } = useText('labels')
  // Without labels there is nothing to choose from, so the filter is not drawn.
  if (labels.length === 0) return null
  return (
    <TickFilter
      id={listAnchors.labelFilter}
      name={t('labels')}
      title={t('filterByLabel')}
      icon={Tag}
      choices={labels.map(({ id, name, color }) => ({ value: id, label: name, dot: { color } }))}
      ticked={labelFilter}
      onChange={(ticked) => onChange({ labelFilter: ticked })}
    />
  )
}
