// Texts kept in this browser. Private windows and full disks refuse storage, so nothing here throws.

/** `local` outlives the page and is shared by its tabs; `session` belongs to one tab. */
export type StoreKind = 'local' | 'session'

function withStore<Result>(kind: StoreKind, action: (store: Storage) => Result, whenRefused: Result): Result {
  try {
    return action(kind === 'local' ? localStorage : sessionStorage)
  } catch {
    return whenRefused
  }
}

export function readStored(key: string, kind: StoreKind = 'local'): string | null {
  return withStore(kind, (store) => store.getItem(key), null)
}

export function writeStored(key: string, value: string, kind: StoreKind = 'local'): void {
  withStore(kind, (store) => store.setItem(key, value), undefined)
}

export function removeStored(key: string, kind: StoreKind = 'local'): void {
  withStore(kind, (store) => store.removeItem(key), undefined)
}
