import { changedSince, renamedAt } from '@/core/leads/changesEntry'
import { isGroupClient } from '@/core/policies/policies'
import type { LeadFields } from '@/core/records/lead'

/**
 * A company's record calls it twice: lists ask `name`, forms write `companyName`. Where `name` is its contact person, he
 * stays. Of one that was renamed earlier the history tells it, unless somebody has typed since then what lists call it.
 */
export function withCompanysNewName(before: LeadFields | null, after: LeadFields): LeadFields {
  const { name, companyName } = after
  if (!isGroupClient(after) || !name || !companyName?.trim() || companyName === name) return after
  const isRenamed = before ? before.name === name && before.companyName === name : wasRenamed(after, name)
  return isRenamed ? { ...after, name: companyName } : after
}

function wasRenamed(lead: LeadFields, name: string): boolean {
  const renamed = renamedAt(name, lead)
  return renamed !== undefined && !changedSince(lead, renamed).includes('name')
}
