/** Ends a request after a while, or with the work that it belongs to. `AbortSignal.any` is too young for some browsers. */
export function limitedSignal(ms: number, ofWork?: AbortSignal): AbortSignal {
  const limit = new AbortController()
  const end = () => limit.abort()
  if (ofWork?.aborted) end()
  ofWork?.addEventListener('abort', end, { once: true })
  setTimeout(end, ms)
  return limit.signal
}
