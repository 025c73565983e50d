interface Timings {
  /** Milliseconds since the page began to load. */
  frame?: number
  firstRows?: number
  all?: number
  /** Milliseconds from each key until it shows in the box, and until the rows have followed. */
  keys: { typed: number; rows: number }[]
}

declare global {
  var listTimings: Timings
}

/**
 * Runs in the page: opens the list the moment the menu exists, and asks for all clients once it shows rows. Whatever
 * it times counts as done when the frame that shows it has been drawn.
 */
export function watchList({ total, allClientsId }: { total: number; allClientsId: string }): void {
  const timings: Timings = (globalThis.listTimings = { keys: [] })
  const whenDrawn = (note: (time: number) => void) =>
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => note(performance.now())
      port2.postMessage(null)
    })

  function noteFirstRows(time: number) {
    timings.firstRows ??= time
    document.querySelector<HTMLElement>(`#${allClientsId}[aria-pressed=false]`)?.click()
  }

  new MutationObserver((_, observer) => {
    if (timings.frame === undefined && document.querySelector('main')) {
      timings.frame = performance.now()
      document.querySelector<HTMLElement>('#list')?.click()
    }
    const listed = Number(document.querySelector('main [aria-setsize]')?.ariaSetSize)
    if (listed > 0) whenDrawn(noteFirstRows)
    if (listed !== total) return
    whenDrawn((time) => (timings.all = time))
    observer.disconnect()
  }).observe(document, { subtree: true, childList: true, attributeFilter: ['aria-setsize'] })

  let rowChanges: MutationObserver | undefined
  addEventListener('keydown', ({ timeStamp: pressed }) => {
    const key = { typed: 0, rows: 0 }
    timings.keys.push(key)
    addEventListener('input', () => whenDrawn((time) => (key.typed = time - pressed)), { once: true })
    rowChanges?.disconnect()
    rowChanges = new MutationObserver(() => whenDrawn((time) => (key.rows = time - pressed)))
    const rows = document.querySelector('main [role=list]')
    if (rows) rowChanges.observe(rows, { subtree: true, childList: true, attributeFilter: ['aria-setsize'] })
  })
}

/** Runs in the page: whether the device has its copy of a list of many blocks. */
export async function isListStored(): Promise<boolean> {
  const resultOf = <T>(request: IDBRequest<T>) =>
    new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
  for (const { name = '' } of await indexedDB.databases()) {
    const database = await resultOf(indexedDB.open(name))
    const isCopy = database.objectStoreNames.contains('heads')
    const heads = isCopy ? await resultOf(database.transaction('heads').objectStore('heads').getAll()) : []
    database.close()
    if (heads.some(({ blocks }) => blocks > 1)) return true
  }
  return false
}
