/**
 * For what many may ask at once, by a key. Whoever asks during a run shares the next one with all who have come since: it
 * begins after each of them has asked, so nobody gets an answer from before his question.
 */
export function shareRuns<R>(): (key: string, run: () => Promise<R>) => Promise<R> {
  const running = new Map<string, Promise<R>>()
  const next = new Map<string, Promise<R>>()
  function begin(key: string, run: () => Promise<R>): Promise<R> {
    next.delete(key)
    const begun = run().finally(() => running.delete(key))
    running.set(key, begun)
    return begun
  }
  return (key, run) => {
    const waiting = next.get(key)
    if (waiting) return waiting
    const now = running.get(key)
    if (!now) return begin(key, run)
    const shared = now.catch(() => {}).then(() => begin(key, run))
    next.set(key, shared)
    return shared
  }
}
