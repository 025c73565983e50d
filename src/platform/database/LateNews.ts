import { tell } from './errors'
import type { Stop } from './types'

/** What becomes of writes that had counted as done. What nobody listened for yet goes to the first handler. */
export class LateNews<News> {
  private readonly handlers = new Set<(news: News) => void>()
  private readonly untold: News[] = []

  listen(handler: (news: News) => void): Stop {
    this.handlers.add(handler)
    for (const news of this.untold.splice(0)) tell(handler, news)
    return () => void this.handlers.delete(handler)
  }

  tell(news: News): void {
    if (this.handlers.size === 0) this.untold.push(news)
    for (const handler of this.handlers) tell(handler, news)
  }

  forget(): void {
    this.untold.length = 0
  }
}
