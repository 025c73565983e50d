// Texts kept in this browser. Blocked cookies and full disks refuse storage, so nothing here throws.

/** `local` outlives the page and is shared by its tabs; `session` belongs to one tab. */
export type StoreKind = 'local' | 'session'

/** What the browser refuses to store lasts as long as the page. */
const refused = { local: new Map<string, string>(), session: new Map<string, string>() }

// Whatever another tab has stored or deleted since counts, such as its sign-out.
globalThis.window?.addEventListener('storage', ({ key }) => {
  if (key === null) refused.local.clear()
  else refused.local.delete(key)
})

function withStore<Result>(kind: StoreKind, action: (store: Storage) => Result, whenRefused: Result): Result {
  try {
    return action(kind === 'local' ? localStorage : sessionStorage)
  } catch {
    return whenRefused
  }
}

export function readStored(key: string, kind: StoreKind = 'local'): string | null {
  return withStore(kind, (store) => store.getItem(key), null) ?? refused[kind].get(key) ?? null
}

export function writeStored(key: string, value: string, kind: StoreKind = 'local'): void {
  const isStored = withStore(kind, (store) => (store.setItem(key, value), true), false)
  if (isStored) refused[kind].delete(key)
  else refused[kind].set(key, value)
}

/** Whether the next page will find what has just been written. */
export function outlivesPage(key: string, kind: StoreKind = 'local'): boolean {
  return !refused[kind].has(key)
}

export function removeStored(key: string, kind: StoreKind = 'local'): void {
  refused[kind].delete(key)
  withStore(kind, (store) => store.removeItem(key), undefined)
}

/** What lives only in this page's memory, and so out of reach of another tab that signs out. */
export function forgetUnstored(): void {
  refused.local.clear()
}

export function storedKeys(prefix: string, kind: StoreKind = 'local'): string[] {
  const stored = withStore(kind, (store) => Object.keys(store), [])
  return [...new Set([...stored, ...refused[kind].keys()])].filter((key) => key.startsWith(prefix))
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
