/*
 * Gives a benchmark one adviser with any number of invented clients, stored straight in the
 * database of the running app.
 */
import { leadPath } from '@/core/database/paths'
import { inventClients } from '@server/demo/clients/inventClients'
import { storeAll } from '@server/demo/demoStep'
import { officeClock } from '@server/demo/officeClock'
import { demoLabels, demoOrgId, type DemoPeople, staff } from '@server/demo/staff'
import type { TestPerson } from '@server/testing/startTestServer'
import type { TestApp } from '../../tests/support/startApp'

/** Clients as the sample office has them, with their meetings and policies, but all of one adviser and none archived. */
export async function addAdviserWithClients(app: TestApp, count: number): Promise<TestPerson> {
  const adviser = await app.addPerson('adviser', { orgId: demoOrgId, labels: [...demoLabels] })
  const { uid, email } = adviser
  // The invented clients take their people from the staff, so putting the adviser's uid and email
  // into every role makes all of them this adviser's.
  const people = Object.entries(staff).map(([key, person]) => [key, { ...person, uid, email }])
  const clients = inventClients(count, Object.fromEntries(people) as DemoPeople, officeClock(new Date()))
  // `deleted` comes after the spread and so overrides what the invented lead says.
  await storeAll(
    app.documents,
    clients.map(({ id, lead }) => [leadPath(id), { ...lead, deleted: false }]),
  )
  return adviser
}
