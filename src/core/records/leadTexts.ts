import type { LeadFields } from './lead'

/** What a client's record holds as free text. A table over these does not compile until it knows each new one. */
export type LeadTextField = {
  [field in keyof LeadFields]-?: string extends NonNullable<LeadFields[field]> ? field : never
}[keyof LeadFields]

/** For such a table: it can do without these. */
export function notNeeded<Field extends LeadTextField>(...fields: Field[]): Record<Field, null> {
  return Object.fromEntries(fields.map((field) => [field, null])) as Record<Field, null>
}
