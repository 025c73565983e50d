import type { Lead } from '@/core/records/lead'

/** Works a value out once for each record. A changed lead is a new object, so nothing goes stale. */
export function oncePerLead<L extends Lead, Value>(read: (lead: L) => Value): (lead: L) => Value {
  const known = new WeakMap<L, Value>()
  return (lead) => {
    let value = known.get(lead)
    if (value === undefined) known.set(lead, (value = read(lead)))
    return value
  }
}
