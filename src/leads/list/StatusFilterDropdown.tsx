import { ListFilter } from 'lucide-react'
import { leadStatusColors, statusLabel } from '@/core/leads/leadVocabulary'
import { useText } from '@/ui/useText'
import type { ChangeFilters } from './listFilters'
import { TickFilter } from './TickFilter'

export function StatusFilterDropdown({ statusFilter, onChange }: { statusFilter: string[]; onChange: ChangeFilters }) {
  const { t } = useText()
  return (
    <TickFilter
      name={t('common.status')}
      title={t('statusFilter.filterBy')}
      icon={ListFilter}
      choices={leadStatusColors.map(({ status, colorClass }) => ({
        value: status,
        label: statusLabel(status, t),
        dot: { className: colorClass },
      }))}
      ticked={statusFilter}
      // A narrower view would hide the status that was just asked for.
      onChange={(ticked) => onChange({ statusFilter: ticked, ...(ticked.length > 0 && { viewMode: 'all' }) })}
    />
  )
}
