/*
 * Renders the choice of one side of an analysis: an insurer from the products in scope, then one
 * of his products. It keeps no state and hands each change to the caller as a whole side. A new
 * insurer comes with an empty product id, since the old product belongs to another company; an
 * empty id means all of his products.
 */
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { ProduktKatalogu } from '../catalogue'
import type { ChosenSide, ProductBase } from './runOwuAnalysis'

interface Props {
  label: string
  base: ProductBase
  scope: readonly ProduktKatalogu[]
  side: ChosenSide
  onChange: (side: ChosenSide) => void
}

/**
 * Polish collation puts "Ł" right after "L", where a plain comparison of characters would put it
 * after "Z".
 */
export const byPolishOrder = (a: string, b: string) => a.localeCompare(b, 'pl')

/** An insurer, and one of his products or all of them. */
export function SideFields({ label, base, scope, side, onChange }: Props) {
  const { t } = useText('owuAnalyzer')
  // An insurer with several products in scope is listed once.
  const companies = [...new Set(scope.map(({ company }) => company))].sort(byPolishOrder)
  const products = scope
    .filter(({ company }) => company === side.company)
    .toSorted((a, b) => byPolishOrder(a.name, b.name))
  const all = t(base === 'group' ? 'allGroupBase' : 'allIndividualBase')

  return (
    <>
      <Field label={label}>
        <Select
          options={[
            { value: '', label: t('selectCompany') },
            ...companies.map((company) => ({ value: company, label: company })),
          ]}
          value={side.company}
          onChange={(company) => onChange({ company, productId: '' })}
        />
      </Field>
      {side.company && (
        <Select
          label={`${label}: ${side.company}`}
          options={[
            { value: '', label: all },
            ...products.map(({ id, name, symbol }) => ({ value: id, label: `${name} (${symbol || 'OWU'})` })),
          ]}
          value={side.productId}
          onChange={(productId) => onChange({ ...side, productId })}
        />
      )}
    </>
  )
}
