import { joinFilters, negateFilter, passes, type Filter } from '@/core/database/filters'

/**
 * The rule without the parts that the query's own equalities already decide. So equal lists of different people become
 * the same query, and a plainly forbidden one becomes `false`.
 */
export function given(asked: Filter, rule: Filter): Filter {
  const facts = new Map<string, string[]>()
  for (const part of typeof asked === 'object' && asked.op === 'and' ? asked.parts : [asked]) {
    if (typeof part === 'object' && part.op === 'in') facts.set(part.field, part.keys)
  }

  function decide(part: Filter): Filter {
    if (typeof part === 'boolean') return part
    if ('parts' in part) return joinFilters(part.op, part.parts.map(decide))
    if ('part' in part) return negateFilter(decide(part.part))
    const outcomes = facts.get(part.field)?.map((key) => passes(part, () => key))
    if (!outcomes) return part
    return outcomes.every(Boolean) || (outcomes.some(Boolean) && part)
  }
  return decide(rule)
}
