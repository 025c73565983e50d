import { policyCategoryLabel, policyCategoryStyles } from '@/core/policies/policyCategories'
import { getPolicyLines, type PolicyLine } from '@/core/policies/policyLines'
import type { Lead } from '@/core/records/lead'
import { classes } from '@/ui/classes'
import { PolicyCategoryIcon } from '@/ui/PolicyCategoryIcon'
import { useText } from '@/ui/useText'

interface Props {
  lead: Lead | null | undefined
  onlyIds?: readonly string[]
}

/** A client's policies at a glance: one icon for each category. */
export function PolicyLineChips({ lead, onlyIds }: Props) {
  const lines = getPolicyLines(lead).filter(({ id }) => !onlyIds || onlyIds.includes(id))
  if (lines.length === 0) return null

  return (
    <span className="inline-flex shrink-0 items-center gap-1.5">
      {lines.map((line) => (
        <LineChip key={line.id} {...line} />
      ))}
    </span>
  )
}

function LineChip({ id, count, active }: PolicyLine) {
  const { t } = useText()
  const name = count > 1 ? `${policyCategoryLabel(id, t)} (${count})` : policyCategoryLabel(id, t)
  const label = active ? name : `${name} · ${t('policyLines.inactive')}`

  return (
    <span
      role="img"
      title={label}
      aria-label={label}
      className={classes(
        'relative grid size-5 place-items-center rounded-sm border',
        active ? policyCategoryStyles[id] : 'border-dashed border-line-strong bg-surface text-faint',
      )}
    >
      <PolicyCategoryIcon id={id} />
      {count > 1 && (
        <span className="absolute -top-1.5 -right-1.5 min-w-3.5 rounded-full bg-text px-0.5 text-center text-2xs leading-3.5 font-semibold text-surface">
          {count}
        </span>
      )}
    </span>
  )
}
