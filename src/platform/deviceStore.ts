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

export function storedKeys(prefix: string, kind: StoreKind = 'local'): string[] {
  return withStore(kind, (store) => Object.keys(store).filter((key) => key.startsWith(prefix)), [])
}

/** The fallback also stands in for what is unreadable or of another kind than it is. */
export function parseStoredJson<Value>(text: string | null, fallback: Value): Value {
  try {
    const value = JSON.parse(text ?? 'null')
    return value?.constructor === fallback?.constructor ? value : fallback
  } catch {
    return fallback
  }
}

export function readStoredJson<Value>(key: string, fallback: Value): Value {
  return parseStoredJson(readStored(key), fallback)
}
