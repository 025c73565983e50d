/*
 * Keeps documents by key within a budget of characters, in which a key known to be missing counts
 * too.
 */
import type { StoredDocument } from '../storage/StoredDocument'

const mostCharacters = 32_000_000
const charactersOfAnEntry = 500

/** Recently used documents, for writes only. A stale one is harmless: the database compares versions. */
export class DocumentCache {
  private readonly documents = new Map<string, StoredDocument | null>()
  private characters = 0

  /** Null: known to be missing. */
  get(key: string): StoredDocument | null | undefined {
    return this.documents.get(key)
  }

  set(key: string, document: StoredDocument | null): void {
    // Forgetting first keeps the sum right and moves the key to the end of the map, so that the
    // entries set longest ago go first.
    this.forget(key)
    this.documents.set(key, document)
    this.characters += sizeOf(document)
    if (this.characters <= mostCharacters) return
    for (const oldest of this.documents.keys()) {
      this.forget(oldest)
      // Clearing a tenth spares the next calls from evicting again.
      if (this.characters <= mostCharacters * 0.9) return
    }
  }

  forget(key: string): void {
    const known = this.documents.get(key)
    if (known === undefined) return
    this.documents.delete(key)
    this.characters -= sizeOf(known)
  }
}

function sizeOf(document: StoredDocument | null): number {
  return charactersOfAnEntry + (document?.data.length ?? 0)
}
