// The forced refresh and the request to close an office, against the real server and its rights.
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { handleRequestAccountDeletion, onForceRefresh } from '@/app/handlers/systemHandlers'
import type { Account } from '@/core/people/accountWords'
import { ServerTime } from '@/core/database/documents'
import { organizationPath, systemConfigPath } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import { applyPublicSettings } from '@/core/settings'
import { keepSession } from '@/platform/accounts/currentAccount'
import { publicSettingsOf } from '@server/settings'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'

let server: TestServer
const confirm = vi.fn()
const alert = vi.fn()

beforeAll(async () => {
  for (const [name, value] of Object.entries({ confirm, alert })) vi.stubGlobal(name, value)
  server = await startTestServer()
  applyPublicSettings({ ...publicSettingsOf(server.settings), functionsBaseUrl: `${server.url}/fn` })
})
afterEach(async () => {
  vi.resetAllMocks()
  await keepSession(null)
})
afterAll(() => server.close())

async function signIn(name: string, orgId: string) {
  const { uid, email, token } = await server.addPerson(name, { role: 'Manager Zespołu', orgId })
  await keepSession({ token, account: { uid, email } as Account })
  return { uid, email, orgId } as SessionUser
}

test.each([
  ['manager', 'Błąd', {}],
  ['owner', 'Reset został zapisany', { lastForceRefresh: expect.any(ServerTime) }],
])('a forced refresh by the %s ends in "%s", and leaves the lockdown alone', async (name, told, written) => {
  await server.documents.set(systemConfigPath(), { lockdown: false })
  await signIn(name, 'biuro')
  confirm.mockReturnValue(true)

  await onForceRefresh()

  expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining(told))
  expect(await server.documents.find(systemConfigPath())).toEqual({ id: 'system_config', lockdown: false, ...written })
})

test.each([
  { name: 'sure', answers: [true, true], ownsOffice: true, status: 'deletion_requested' },
  { name: 'unsure', answers: [true, false], ownsOffice: true, status: 'active' },
  { name: 'deputy', answers: [true, true], ownsOffice: false, status: 'active' },
])('the $name manager leaves the office $status', async ({ name, answers, ownsOffice, status }) => {
  const user = await signIn(name, name)
  const founder = ownsOffice ? user : await server.addPerson('founder', { role: 'Manager Zespołu', orgId: name })
  const ownerEmail = founder.email
  await server.documents.set(organizationPath(name), { status: 'active', ownerEmail })
  for (const answer of answers) confirm.mockReturnValueOnce(answer)
  const handleLogout = vi.fn()

  await handleRequestAccountDeletion({ user, handleLogout })

  expect(await server.documents.find(organizationPath(name))).toMatchObject({ status })
  expect(handleLogout).toHaveBeenCalledTimes(status === 'active' ? 0 : 1)
})
