import { policyCategoryLabel, policyCategoryStyles } from '@/core/policies/policyCategories'
import type { PolicyCategoryFilter } from '@/core/policies/policyLines'
import type { PolicyCategoryId } from '@/core/records/policy'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { PolicyCategoryIcon } from '@/ui/PolicyCategoryIcon'
import { useText } from '@/ui/useText'
import type { ChangeFilters } from './listFilters'

const nextMark = { none: 'has', has: 'missing', missing: null } as const
const markKeys = { has: 'policyLines.has', missing: 'policyLines.missing' }

interface Props {
  categories: readonly PolicyCategoryId[]
  filter: PolicyCategoryFilter
  onChange: ChangeFilters
}

/** Each press moves a chip on: the client has such a policy, lacks it, or either. */
export function PolicyLineFilter({ categories, filter, onChange }: Props) {
  const { t } = useText()
  return (
    <div className="flex w-full flex-wrap items-center gap-2">
      {categories.map((id) => {
        const mark = filter[id]
        const label = policyCategoryLabel(id, t)
        const title = mark ? `${label}: ${t(markKeys[mark])}` : label
        const looks = { has: policyCategoryStyles[id], missing: 'bg-text text-surface line-through' }
        return (
          <Chip
            key={id}
            title={title}
            aria-label={title}
            className={mark ? looks[mark] : undefined}
            onClick={() => onChange({ policyLineFilter: { ...filter, [id]: nextMark[mark ?? 'none'] } })}
          >
            <PolicyCategoryIcon id={id} size={14} />
            {label}
          </Chip>
        )
      })}
      {Object.values(filter).some(Boolean) && (
        <Button size="sm" variant="ghost" onClick={() => onChange({ policyLineFilter: {} })}>
          {t('policyLines.clear')}
        </Button>
      )}
    </div>
  )
}
