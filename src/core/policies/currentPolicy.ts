// A lead's current policy stands among its policies too. Its copy in the index is sent to everybody, so it is stored once.
import type { Policy } from '../records/policy'

interface PolicyHolder {
  activePolicy?: Policy | null
  policies?: Policy[]
}

/** A shortened copy of a client also says whether it is renewed. */
const shortFields = ['id', 'isRenewed']
const isIdAlone = (policy: Policy) =>
  Boolean(policy.id) && Object.keys(policy).every((key) => shortFields.includes(key))

/** Only its id, when `policies` holds just the same. */
export function shortActivePolicy({ activePolicy, policies }: PolicyHolder): Policy | null | undefined {
  const same = activePolicy?.id && Array.isArray(policies) && policies.find((policy) => policy?.id === activePolicy.id)
  return same && JSON.stringify(same) === JSON.stringify(activePolicy) ? { id: same.id } : activePolicy
}

export function wholeActivePolicy({ activePolicy, policies }: PolicyHolder): Policy | null | undefined {
  if (!activePolicy || !isIdAlone(activePolicy)) return activePolicy
  return policies?.find((policy) => policy?.id === activePolicy.id) ?? activePolicy
}
