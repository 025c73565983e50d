const mostAtOnce = 4
/** A call that is longer, or whose answer will be, takes the place of several. */
const plainBytes = 50_000
/** After a long one its account waits as long as the others may have waited for it. */
const bytesPerMs = 10_000

interface Line {
  taken: number
  /** What this account's calls have come to lately: a short question can have a very long answer. */
  usualBytes: number
  waiting: (() => void)[]
}

/** What an account asks for beyond its share waits in a line of its own, and not before everybody else. */
export class FairShares {
  private readonly lines = new Map<string, Line>()

  /** Gives the way to end it, which is told how long the answer was. */
  async begin(uid: string, bytesAsked: number): Promise<(bytesAnswered?: number) => void> {
    const line = this.lines.get(uid) ?? { taken: 0, usualBytes: plainBytes, waiting: [] }
    this.lines.set(uid, line)
    const placesNeeded = () => {
      const bytes = Math.max(bytesAsked, line.usualBytes)
      return Math.min(1 + Math.floor(bytes / plainBytes), mostAtOnce)
    }
    while (line.taken + placesNeeded() > mostAtOnce) await new Promise<void>((resolve) => line.waiting.push(resolve))
    const places = placesNeeded()
    line.taken += places

    const end = () => {
      line.taken -= places
      const waiting = line.waiting.splice(0)
      for (const goOn of waiting) goOn()
      if (waiting.length === 0 && line.taken === 0) this.lines.delete(uid)
    }
    return (bytesAnswered = 0) => {
      const bytes = bytesAsked + bytesAnswered
      line.usualBytes = (line.usualBytes + bytes) / 2
      if (bytes > plainBytes) setTimeout(end, bytes / bytesPerMs).unref()
      else end()
    }
  }
}
