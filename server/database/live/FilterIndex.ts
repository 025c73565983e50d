import { documentId } from '@/core/database/documents'
import type { Filter } from '@/core/database/filters'
import { idKey } from '@/core/database/sortKeys'
import { keysPass, type Change } from '../storage/StoredDocument'

interface Entry<T> {
  filter: Filter
  owner: T
}

const anyDocument = ''

/** Finds the few filters that a change concerns among thousands, without testing them all. */
export class FilterIndex<T> {
  private readonly collections = new Map<string, Map<string, Set<Entry<T>>>>()

  /** Gives the way to take it out again. */
  add(collection: string, filter: Filter, owner: T): () => void {
    const entry = { filter, owner }
    const anchors = anchorsOf(filter) ?? [anyDocument]
    if (anchors.length === 0) return () => {}
    const byAnchor = this.collections.get(collection) ?? new Map<string, Set<Entry<T>>>()
    this.collections.set(collection, byAnchor)
    for (const anchor of anchors) byAnchor.set(anchor, (byAnchor.get(anchor) ?? new Set()).add(entry))

    return () => {
      for (const anchor of anchors) {
        const entries = byAnchor.get(anchor)
        if (entries?.delete(entry) && entries.size === 0) byAnchor.delete(anchor)
      }
      if (byAnchor.size === 0 && this.collections.get(collection) === byAnchor) this.collections.delete(collection)
    }
  }

  /** The owners of the filters that the document passes before or after the change. */
  concernedBy(change: Change): T[] {
    const byAnchor = this.collections.get(change.collection)
    if (!byAnchor) return []
    const candidates = new Set<Entry<T>>()
    for (const anchor of anchorsOfChange(change)) for (const entry of byAnchor.get(anchor) ?? []) candidates.add(entry)
    return [...candidates].filter(({ filter }) => concerns(filter, change)).map(({ owner }) => owner)
  }
}

export function concerns(filter: Filter, { id, oldKeys, document }: Change): boolean {
  return keysPass(filter, id, document?.keys) || keysPass(filter, id, oldKeys)
}

function anchorsOfChange({ id, oldKeys, document }: Change): string[] {
  const anchors = [anyDocument, `${documentId}=${idKey(id)}`]
  for (const keys of [oldKeys, document?.keys]) {
    for (const field in keys) {
      const key = keys[field]
      if (typeof key === 'string') anchors.push(`${field}=${key}`)
      else for (const item of key) anchors.push(`${field}=${item}`)
    }
  }
  return anchors
}

/** Equalities of which every passing document fulfils at least one; undefined when there are none. */
function anchorsOf(filter: Filter): string[] | undefined {
  if (typeof filter === 'boolean') return filter ? undefined : []
  if (filter.op === 'in') return filter.keys.map((key) => `${filter.field}=${key}`)
  if (filter.op === 'array-contains') return [`${filter.field}=${filter.key}`]
  if (!('parts' in filter)) return undefined

  const ofParts = filter.parts.map(anchorsOf).filter((anchors) => anchors !== undefined)
  if (filter.op === 'and') return ofParts.toSorted((a, b) => weight(a) - weight(b))[0]
  return ofParts.length === filter.parts.length ? ofParts.flat() : undefined
}

/** Null, yes and no separate badly, so any other equality is the better anchor. */
function weight(anchors: string[]): number {
  return anchors.length + (anchors.some((anchor) => /=[01]/.test(anchor)) ? 1000 : 0)
}
