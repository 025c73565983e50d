import type { DatabaseErrorCode } from '@/core/database/documents'
import type { Entry } from '@/core/database/wire'
import type { Result } from './OwnWrites'

export interface Outcome {
  entryId: string
  refusal?: DatabaseErrorCode
  results: Result[]
}

export type TabNews =
  | { t: 'queued'; entries: Entry[] }
  /** Their callers no longer wait for the answer. */
  | { t: 'countedAsDone'; entryIds: string[] }
  | { t: 'answered'; outcomes: Outcome[] }
  | { t: 'signedOut' }

/** The tabs in which the same person is signed in. Without a name there are none. */
export class OtherTabs {
  private channel: BroadcastChannel | null = null

  constructor(
    private readonly name: string | undefined,
    onNews: (news: TabNews) => void = () => {},
  ) {
    if (!name) return
    try {
      this.channel = new BroadcastChannel(name)
      this.channel.onmessage = ({ data }: MessageEvent<TabNews>) => onNews(data)
    } catch (error) {
      // Old browsers have none, and Firefox refuses it together with its storage.
      console.warn('Other tabs are not heard:', error)
    }
  }

  tell(news: TabNews): void {
    this.channel?.postMessage(news)
  }

  /**
   * One tab at a time. Plain HTTP has no locks, and a browser that refuses storage refuses them too; then tabs may
   * send the same entries side by side, which the server knows by their ids.
   */
  async inTurn(work: () => Promise<void>): Promise<void> {
    const locks = globalThis.navigator?.locks
    if (!locks || !this.name) return work()
    let hasStarted = false
    try {
      await locks.request(this.name, () => {
        hasStarted = true
        return work()
      })
    } catch (error) {
      if (hasStarted) throw error
      await work()
    }
  }

  close(): void {
    this.channel?.close()
    this.channel = null
  }
}
