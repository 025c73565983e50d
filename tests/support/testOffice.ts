import { leadPath, leadsCollection, organizationPath } from '@/core/database/paths'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import { startTestServer, type TestPerson, type TestServerOptions } from '@server/testing/startTestServer'
import { clientOf } from './leadScreens'

export type TestOffice = Awaited<ReturnType<typeof startTestOffice>>

/** A test server with the office `biuro`, to which `addPerson` adds. */
export async function startTestOffice(options?: TestServerOptions) {
  const server = await startTestServer(options)
  const { documents } = server
  await documents.set(organizationPath('biuro'), { name: 'Biuro' })

  const storedLead = async (leadId: string) => (await documents.find<LoadedLead>(leadPath(leadId)))!
  return {
    ...server,
    storedLead,
    historyOf: async (leadId: string) => (await storedLead(leadId)).history.map(({ content }) => content),
    /** A new client of this agent, without a history unless the fields have one. */
    addLead: (agent: Pick<TestPerson, 'uid' | 'email'>, fields: LeadFields = {}): Promise<string> =>
      documents.add([leadsCollection], { ...clientOf(agent), history: [], ...fields }),
  }
}
