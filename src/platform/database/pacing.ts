// Keeps the page answering while records pour in.

const frameMs = 16
/** A hidden page gets no frames. */
const longestFrameMs = 100

function afterFrame(work: () => void): void {
  if (typeof requestAnimationFrame === 'undefined') return void setTimeout(work, frameMs)
  const run = () => {
    clearTimeout(timer)
    cancelAnimationFrame(frame)
    work()
  }
  const timer = setTimeout(run, longestFrameMs)
  const frame = requestAnimationFrame(run)
}

/**
 * The first call runs as soon as the calling code is through; further ones run together in the next frame. The work
 * says whether it did anything: only then is its frame used up.
 */
export function oncePerFrame(work: () => boolean): () => void {
  let isWanted = false
  let isBusy = false
  const run = () => {
    const mustWork = isWanted
    isWanted = false
    if (mustWork && work()) afterFrame(run)
    else isBusy = false
  }
  return () => {
    isWanted = true
    if (isBusy) return
    isBusy = true
    queueMicrotask(run)
  }
}

/** Lets the page draw and answer first. A timer would do, but hidden pages get one a second at most. */
export function nextTask(): Promise<void> {
  if (typeof scheduler !== 'undefined') return scheduler.postTask(() => {}, { priority: 'background' })
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(null)
  })
}

/** Doubles with each attempt, and is spread so that those who failed together do not come back together. */
export function backOffMs(attempt: number, firstMs: number, longestMs: number): number {
  return Math.min(firstMs * 2 ** attempt, longestMs) * (0.5 + Math.random())
}

/** Waits for the work, but no longer than this. */
export async function within(ms: number, work: Promise<unknown>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  try {
    await Promise.race([work, new Promise((resolve) => (timer = setTimeout(resolve, ms)))])
  } finally {
    clearTimeout(timer)
  }
}
