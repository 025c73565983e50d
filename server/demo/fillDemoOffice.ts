/*
 * Builds the sample office in a fixed sequence: accounts first, then the clients invented for
 * those people, then the steps found in `steps/`, which store the records. The steps share one
 * clock, one set of people and one list of clients, so their records fit together.
 */
import { fileAddress } from '../files/fileAddress'
import type { Services } from '../services'
import { inventClients } from './clients/inventClients'
import type { DemoOffice, DemoStep } from './demoStep'
import { officeClock } from './officeClock'
import { seededRandom } from './seededRandom'
import { type DemoPeople, demoOrgId, staff } from './staff'

const steps = import.meta.glob<DemoStep>(['./steps/*.ts', '!**/*.test.ts'], { eager: true, import: 'default' })

interface DemoRequest {
  /** His account exists already; he joins the office. */
  owner: { uid: string; email: string }
  /**
   * Given to the accounts created here; the owner's stays as it was.
   */
  password: string
  clientCount: number
  now?: Date
}

/** Fills an empty installation with an office at work, so that every screen has something to show. */
export async function fillDemoOffice(services: Services, request: DemoRequest): Promise<void> {
  const { documents, pool, files, settings } = services
  const clock = officeClock(request.now ?? new Date())
  const addLogin = (key: string, name: string) =>
    services.accounts.createAccount({
      email: `${key}@kelvo.example`,
      password: request.password,
      name,
      emailVerified: true,
    })
  const people = await createLogins(request.owner, addLogin)
  const clients = inventClients(request.clientCount, people, clock)
  // Steps run one after another, so each can build on what lower orders stored, and a failing step
  // stops the rest. The path seeds the step's `Random`, so renaming a file changes what it
  // invents.
  for (const [file, step] of Object.entries(steps).sort(([, a], [, b]) => a.order - b.order)) {
    await step.fill({
      documents,
      pool,
      storeFile: async (path, bytes) => fileAddress(settings, await files.save(path, Buffer.from(bytes))),
      addLogin,
      orgId: demoOrgId,
      people,
      clients,
      clock,
      random: seededRandom(file),
    })
  }
}

async function createLogins(owner: DemoRequest['owner'], addLogin: DemoOffice['addLogin']): Promise<DemoPeople> {
  const people = Object.entries(staff).map(async ([key, person]) => {
    const { uid, email } = key === 'owner' ? owner : await addLogin(key, person.name)
    return [key, { ...person, uid, email }]
  })
  // The accounts are created concurrently; one failure rejects the whole call before any client is
  // invented.
  return Object.fromEntries(await Promise.all(people))
}
