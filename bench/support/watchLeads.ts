/*
 * Opens a live query on the lead index for one test person, narrowed to undeleted leads that
 * person may see. The caller gets both the connection and the opened query, and the connection
 * stays open after the return.
 */
import { where } from '@/core/database/documents'
import { leadVisibility, type LeadViewer } from '@/core/leads/leadAccess'
import { leadIndexCollection } from '@/core/database/paths'
import { toQuery } from '@/core/database/query'
import { WireClient } from '@server/database/testing/WireClient'
import type { TestPerson, TestServer } from '@server/testing/startTestServer'

/** Connects as this person and opens the list of leads, as the app does. */
export async function watchLeads(server: TestServer, person: TestPerson, view: LeadViewer = {}) {
  const client = await WireClient.connect(server.url, person.token)
  // Fields in `view` are spread last, so they win over the person's own.
  const visible = leadVisibility({ ...person, ...view })
  const picture = await client.open(toQuery([leadIndexCollection], [where('deleted', '==', false), visible]))
  // Throwing here keeps a bench from timing a list that was refused.
  if (picture.ending) throw new Error(`The list of leads did not open: ${picture.ending}`)
  return { client, picture }
}
