// The switches that watch sales for a needs analysis, against the real server and its rights.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { ustawieniaApkUzytkownika } from '@/core/leads/needsState'
import type { Account } from '@/core/people/accountWords'
import { organizationPath, userPath } from '@/core/database/paths'
import type { Organization, UstawieniaApk } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { applyPublicSettings } from '@/core/settings'
import { saveNeedsWatch } from '@/needs/compliance/saveNeedsWatch'
import { keepSession } from '@/platform/accounts/currentAccount'
import { setAiToast } from '@/ui/aiToast'
import { publicSettingsOf } from '@server/settings'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'

vi.mock('@/ui/aiToast')

let server: TestServer
const now = new Date('2026-06-10T22:30:00Z')
const warsawDay = '2026-06-11'
const since = { odKiedy: '2026-01-01', zmieniono: '', zmienil: '' }

beforeAll(async () => {
  server = await startTestServer()
  applyPublicSettings({ ...publicSettingsOf(server.settings), functionsBaseUrl: `${server.url}/fn` })
})
afterEach(async () => {
  vi.clearAllMocks()
  await keepSession(null)
})
afterAll(() => server.close())

interface Case {
  who: string
  profile: Partial<UserProfile>
  stored?: UstawieniaApk
  /** What his screen still shows. */
  shown?: UstawieniaApk
  choice: Pick<UstawieniaApk, 'pilnuj' | 'uznajDrukTU'>
  after: UstawieniaApk
  toast: 'success' | 'error'
}

const manager = { role: 'Manager Zespołu' } as const

test.each<Case>([
  {
    who: 'a manager switches the watch on',
    profile: { ...manager, orgId: 'first' },
    choice: { pilnuj: true },
    after: { pilnuj: true, odKiedy: warsawDay },
    toast: 'success',
  },
  {
    who: 'a manager whose screen is older than a colleague’s change',
    profile: { ...manager, orgId: 'second' },
    stored: { ...since, pilnuj: true, uznajDrukTU: true },
    shown: { pilnuj: true },
    choice: { pilnuj: false },
    after: { pilnuj: false, uznajDrukTU: true, odKiedy: since.odKiedy },
    toast: 'success',
  },
  {
    who: 'an adviser of the office',
    profile: { role: 'Doradca', orgId: 'third' },
    stored: { ...since, pilnuj: true },
    choice: { pilnuj: false },
    after: { pilnuj: true, odKiedy: since.odKiedy },
    toast: 'error',
  },
  {
    who: 'an adviser without an office',
    profile: { role: 'Doradca', orgId: 'individual' },
    choice: { pilnuj: true },
    after: { pilnuj: true, odKiedy: warsawDay },
    toast: 'success',
  },
])('$who', async ({ profile, stored, shown = stored, choice, after, toast }) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const orgId = profile.orgId!
  const { uid, email, token } = await server.addPerson(`person-${orgId}`, profile)
  if (orgId !== 'individual')
    await server.documents.set(organizationPath(orgId), { name: orgId, ...(stored && { apk: stored }) })
  await keepSession({ token, account: { uid, email } as Account })

  const settings = ustawieniaApkUzytkownika({ orgId, orgData: { apk: shown }, profil: { apk: shown } })
  await saveNeedsWatch({ uid, email, orgId }, settings, choice, now)

  const path = orgId === 'individual' ? userPath(uid) : organizationPath(orgId)
  expect((await server.documents.find<Organization>(path))?.apk).toMatchObject(after)
  expect(setAiToast).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: toast }))
})
