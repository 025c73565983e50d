// Code that is fetched on first use can be out of reach: without a connection, or because a newer version has replaced
// its files. A browser does not ask twice for what it failed to fetch: only a new page does.
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { pause } from './pause'

/** The browsers' words for it, and the bundler's for a style sheet. `index.html` knows them too. */
const wording = /dynamically imported module|Importing a module script failed|Unable to preload/

const patienceMs = 5000
const retryMs = 3000

export function isMissingCode(failure: string): boolean {
  return wording.test(failure)
}

/** For the `catch` of a library's `import()`: the toast of the failed action then says what a person can do. */
export function explainMissingCode(error: unknown): never {
  throw isMissingCode(String(error)) ? new UserError(translate('kit.missingCode')) : error
}

/** Gives the function that stops listening. */
export function onMissingCode(listener: () => void): () => void {
  addEventListener('vite:preloadError', listener)
  return () => removeEventListener('vite:preloadError', listener)
}

/** Without the server a reload would swap an app that still works for the browser's error page. */
export async function reloadIfReachable(): Promise<void> {
  if (await isServerReachable()) location.reload()
}

/** For a page that is of no use without a reload. */
export async function reloadWhenReachable(): Promise<void> {
  while (!(await isServerReachable())) await pause(retryMs)
  location.reload()
}

export async function isServerReachable(): Promise<boolean> {
  const options: RequestInit = { cache: 'no-store', signal: AbortSignal.timeout(patienceMs) }
  const reply = await fetch('/version.json', options).catch(() => null)
  // A hotel's sign-in answers with a page.
  return reply?.ok === true && reply.headers.get('Content-Type')?.includes('json') === true
}
