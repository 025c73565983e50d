import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/database/paths'
import { lastSale } from '@/core/policies/sales'
import { arrayUnion } from '@/core/database/documents'
import type { DemoStep } from '../demoStep'

/** The newest buyer of the first adviser went to a colleague right after his purchase. The sale stays in her figures. */
export default {
  // With all that the others have hung on him.
  order: 150,
  async fill({ documents, people: { agent, agent2, manager }, clients }) {
    const [newest] = clients
      .filter((client) => client.agent === agent && !client.lead.deleted)
      .map(({ id, lead }) => ({ id, soldAt: lastSale(lead)?.time ?? 0 }))
      .toSorted((a, b) => b.soldAt - a.soldAt)
    const text = `PRZEKAZANIE: Zmieniono opiekuna na ${agent2.name}.`
    await documents.update(leadPath(newest.id), {
      agentEmail: agent2.email,
      history: arrayUnion(makeHistoryEntry('system', text, manager.email)),
    })
  },
} satisfies DemoStep
