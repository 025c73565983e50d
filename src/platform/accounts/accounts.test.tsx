import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { AnalyzerHistoryEntry } from '@/terms/analyser/analysisHistory'

const { setDatabaseAccount } = vi.hoisted(() => ({ setDatabaseAccount: vi.fn() }))
vi.mock('../database', () => ({ db: {}, setDatabaseAccount }))

const anna = { token: 'annas-token', account: { uid: 'anna', email: 'anna@kelvo.example' } }
const expired = () => Response.json({ code: 'auth/user-token-expired' }, { status: 401 })

let answers: Record<string, () => Response>
const fetched = vi.fn(async (url: string, _init: RequestInit) => {
  if (!answers[url]) throw new TypeError('Failed to fetch')
  return answers[url]()
})

/** The modules as a freshly loaded page has them, and what it is told of sign-ins. */
async function openPage() {
  vi.resetModules()
  const page = { ...(await import('./index')), ...(await import('../callFunction')) }
  const reports: (string | null)[] = []
  page.onAccountChange((account) => reports.push(account?.uid ?? null))
  await vi.waitFor(() => expect(reports).toHaveLength(1))
  return { ...page, reports }
}

async function openSignedInPage() {
  await (await openPage()).signInWithPassword('anna@kelvo.example', 'hasło')
  return openPage()
}

beforeEach(() => {
  localStorage.clear()
  vi.clearAllMocks()
  vi.stubGlobal('fetch', fetched)
  answers = { '/accounts/sign-in': () => Response.json(anna) }
})
afterEach(() => vi.unstubAllGlobals())

test('the database has the account before anybody hears of the sign-in', async () => {
  const page = await openPage()
  expect(setDatabaseAccount).not.toHaveBeenCalled()
  const seen: unknown[] = []
  page.onAccountChange((account) => account && seen.push(setDatabaseAccount.mock.lastCall?.[1]))
  await page.signInWithPassword('anna@kelvo.example', 'hasło')
  expect(seen).toMatchObject([{ uid: 'anna', token: 'annas-token' }])
  expect(page.reports).toEqual([null, 'anna'])
})

test('without a network the session outlives a reload, and signing out still works', async () => {
  const page = await openSignedInPage()
  await expect(page.reloadAccount()).rejects.toMatchObject({ code: 'auth/network-request-failed' })
  await page.signOut()
  expect(page.reports).toEqual(['anna', null])
  expect(setDatabaseAccount).toHaveBeenLastCalledWith({}, null)
  expect((await openPage()).reports).toEqual([null])
})

test('a reloaded account is no new sign-in, and a sign-out in another tab is one here', async () => {
  const page = await openSignedInPage()
  answers['/accounts/current'] = () => Response.json({ account: { ...anna.account, emailVerified: true } })
  await page.reloadAccount()
  expect(page.auth.currentUser?.emailVerified).toBe(true)

  const fullDisk = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Full', 'QuotaExceededError')
  })
  await page.reloadAccount()
  fullDisk.mockRestore()
  localStorage.clear()
  dispatchEvent(new StorageEvent('storage', { key: null }))
  await vi.waitFor(() => expect(page.reports).toEqual(['anna', null]))
})

test('where nothing can be stored, a sign-out in another tab is one here, too', async () => {
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Blocked', 'SecurityError')
  })
  const page = await openPage()
  await page.signInWithPassword('anna@kelvo.example', 'hasło')
  const { addToHistory, readHistory } = await import('@/terms/analyser/analysisHistory')
  addToHistory({ question: 'Cukrzyca', analysis: {} } as AnalyzerHistoryEntry)
  expect(readHistory()).toHaveLength(1)
  refusal.mockRestore()
  setDatabaseAccount.mock.lastCall?.[1].onSignedOutElsewhere()
  await vi.waitFor(() => expect(page.reports).toEqual([null, 'anna', null]))
  // The next person signs in on the same page.
  await vi.waitFor(() => expect(readHistory()).toEqual([]))
})

test('a session that the server no longer knows ends at the first refused call', async () => {
  const page = await openSignedInPage()
  answers = { '/fn/anything': expired, '/accounts/current': expired }
  expect(await page.callFunction('anything')).toMatchObject({ ok: false, status: 401 })
  await vi.waitFor(() => expect(page.reports).toEqual(['anna', null]))
})

test('a sign-in that needs a code hands over what the next step takes', async () => {
  const pendingSecondFactor = { ticket: 't', email: 'anna@kelvo.example' }
  const refusal = { code: 'auth/multi-factor-auth-required', pendingSecondFactor }
  answers['/accounts/sign-in'] = () => Response.json(refusal, { status: 401 })
  const page = await openPage()
  const error = await page.signInWithPassword('anna@kelvo.example', 'hasło').catch((failure) => failure)
  expect(page.pendingSecondFactorOf(error)).toEqual(pendingSecondFactor)
  expect(page.auth.currentUser).toBeNull()
})

test('a function gets token, query and a text body, and an answer that is no JSON stays readable', async () => {
  const page = await openSignedInPage()
  answers['/fn/listen?mime=audio%2Fwebm'] = () => new Response('Bad gateway', { status: 502 })
  const { answer, response } = await page.callFunction('listen', 'QUJD', { query: { mime: 'audio/webm' } })
  expect([answer, await response.text()]).toEqual([{}, 'Bad gateway'])
  expect(fetched.mock.lastCall?.[1]).toMatchObject({
    body: 'QUJD',
    headers: { Authorization: 'Bearer annas-token', 'Content-Type': 'text/plain' },
  })
})
