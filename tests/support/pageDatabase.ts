import type { Database } from '@/platform/database'

/** The tab that the handlers under test take for the page's own `db`. */
export const page = { db: undefined as unknown as Database }

/** For `vi.mock('@/platform/database', …)`. */
export async function withPageDatabase(original: () => Promise<object>): Promise<object> {
  return {
    ...(await original()),
    get db() {
      return page.db
    },
  }
}
