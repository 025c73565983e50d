import { recordsIn } from '../database/storedValues'
import type { LeadFields } from '../records/lead'
import type { Policy } from '../records/policy'
import { clientPolicies, policyKey } from './policies'

type Holder = Pick<LeadFields, 'policies' | 'activePolicy'> | null

/**
 * For each of a client's policies the one that it was before a change: by id, else as `samePolicy` tells it. An older one
 * without an id may also have got another number, and is then known by its sale, or as the only one left. Each is found
 * once, and none is compared with each other one.
 */
export function formerPolicies(before: Holder, after: Holder): Map<Policy, Policy> {
  const open = new Set(recordsIn(clientPolicies(after)))
  const stored = new Set(recordsIn(clientPolicies(before)))
  const former = new Map<Policy, Policy>()

  const pairUp = (keyOf: (policy: Policy) => unknown, isOld = anyPolicy, isNew = anyPolicy) => {
    const byKey = new Map<unknown, Policy[]>()
    for (const old of [...stored].filter(isOld).toReversed()) {
      const key = keyOf(old)
      const alike = byKey.get(key)
      if (alike) alike.push(old)
      else byKey.set(key, [old])
    }
    for (const policy of [...open].filter(isNew)) {
      const old = byKey.get(keyOf(policy))?.pop()
      if (!old) continue
      former.set(policy, old)
      stored.delete(old)
      open.delete(policy)
    }
  }
  pairUp(({ id }) => id, hasId, hasId)
  pairUp(policyKey, lacksId)
  pairUp(policyKey, anyPolicy, lacksId)
  pairUp(
    ({ soldAt, soldBy }) => `${soldAt} ${soldBy}`,
    (policy) => lacksId(policy) && !!policy.soldAt,
  )
  if (stored.size === 1 && open.size === 1) pairUp(() => '', lacksId)

  return former
}

const anyPolicy = (_policy: Policy) => true
const hasId = ({ id }: Policy) => !!id
const lacksId = ({ id }: Policy) => !id
