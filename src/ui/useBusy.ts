import { useRef, useState } from 'react'

/**
 * Runs one action at a time. `busy` is true while the promise of the action is pending; a second press in that time
 * is dropped. A failure travels on to whoever awaits `run`.
 */
export function useBusy(): [busy: boolean, run: (action: () => unknown) => Promise<void>] {
  const [busy, setBusy] = useState(false)
  const running = useRef(false)

  async function run(action: () => unknown) {
    if (running.current) return
    const outcome = action()
    if (!(outcome instanceof Promise)) return
    running.current = true
    setBusy(true)
    await outcome.finally(() => {
      running.current = false
      setBusy(false)
    })
  }

  return [busy, run]
}
