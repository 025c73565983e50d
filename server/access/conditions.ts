// The words in which read rules are written.
import { allOf, anyOf, documentId, not, where, type Condition } from '@/core/database/documents'
import { toFilter, type Filter } from '@/core/database/filters'
import { idKey, sortKey } from '@/core/database/sortKeys'
import { marketOfficeId } from '@/core/leads/marketLeads'
import { noOfficeId } from '@/core/people/roles'
import type { Actor } from './actor'

type Maybe<T> = T | null | undefined

/** What a person lacks (an office, a structure) matches no row, so rules need not ask first whether he has it. */
export function field(name: string) {
  return {
    is: (value: Maybe<string | boolean>): Condition => isGiven(value) && where(name, '==', value),
    in: (values: readonly string[]): Condition => values.length > 0 && where(name, 'in', values),
    contains: (value: Maybe<string>): Condition => isGiven(value) && where(name, 'array-contains', value),
  }
}

function isGiven<T>(value: Maybe<T>): value is T {
  return value !== null && value !== undefined && value !== ''
}

export const ownId = field(documentId)

/** Not of somebody who worked alone, nor of a client on the exchange. "`" is the character after "_". */
export const isOfRealOffice = allOf(
  where('orgId', '>', ''),
  not(field('orgId').in([noOfficeId, marketOfficeId])),
  not(allOf(where('orgId', '>=', 'ind_'), where('orgId', '<', 'ind`'))),
)

/** Of somebody who works, or worked, alone. */
export const isOfNoOffice = not(anyOf(isOfRealOffice, field('orgId').is(marketOfficeId)))

/**
 * The rows of his office. A solo account has no colleagues and gets only what `own` says is his: nothing that was written
 * in an office, where somebody else may have had his address.
 */
export function inOffice(me: Actor, own: Condition): Condition {
  return me.office ? field('orgId').is(me.office) : allOf(own, not(isOfRealOffice))
}

export function inManagedOffice(me: Actor): Condition {
  return field('orgId').is(me.managedOffice)
}

export function inDirectedOffices(me: Actor): Condition {
  return field('orgId').in(me.directedOffices)
}

/** The texts to which a query holds a field, with `==` or `in`; none when other values can match too. */
export function valuesAskedFor(asked: Condition, name: string): string[] {
  const textMark = name === documentId ? idKey('') : sortKey('')
  const keys = keysAskedFor(toFilter(asked), name)
  return keys.filter((key) => key.startsWith(textMark)).map((key) => key.slice(textMark.length))
}

function keysAskedFor(filter: Filter, name: string): string[] {
  if (typeof filter === 'boolean') return []
  if (filter.op === 'and') return filter.parts.flatMap((part) => keysAskedFor(part, name))
  return filter.op === 'in' && filter.field === name ? filter.keys : []
}
