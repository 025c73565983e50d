/*
 * Adds a second, hidden lead that shares name, phone, e-mail and client type with one of the first
 * adviser's clients, but belongs to the second adviser and is marked as deleted for good. A
 * journal entry goes in beside it with the new lead's id in its details, which is how a reader
 * gets from the journal to the record.
 */
import { auditLogsCollection, leadPath } from '@/core/database/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { onlyFields } from '@/core/database/storedValues'
import { type DemoStep, storeAll } from '../demoStep'

/** A colleague has deleted for good a client who also stands on a card of somebody else's: the journal leads to him. */
export default {
  order: 160,
  async fill({ documents, orgId, people: { agent, agent2 }, clients, clock, random }) {
    // Phone and e-mail must both be present, since they are what ties the two records together.
    // Without such a client nothing is stored.
    const known = clients.find((client) => client.agent.uid === agent.uid && client.lead.phone && client.lead.email)
    if (!known) return
    const id = random.id()
    const at = new Date(clock.moment(clock.workday(-3), 15 * 60))
    const text = '💀 TRWAŁE USUNIĘCIE Z ARCHIWUM (Rekord zabezpieczony w magazynie systemowym)'
    await storeAll(documents, [
      [
        leadPath(id),
        {
          ...onlyFields(known.lead, ['name', 'phone', 'email', 'clientType']),
          ...{ orgId, agentUid: agent2.uid, agentEmail: agent2.email, status: 'Niezainteresowany' },
          ...{ createdAt: clock.moment(clock.workday(-90), 9 * 60), archivedAt: at.toISOString(), deleted: true },
          ...{ isSystemHidden: true, systemHiddenAt: at.toISOString(), lastActionBy: agent2.email },
          ...{ history: [makeHistoryEntry('critical', text, agent2.email, at)], meetings: [], documents: [] },
        },
      ],
      [
        [auditLogsCollection, random.id()],
        {
          ...{ orgId, type: 'warning', action: 'TRWALE_USUNIECIE', user: agent2.email, timestamp: at.toISOString() },
          details: `Agent trwale usunął rekord(y) z kosza. ID: ${id}`,
        },
      ],
    ])
  },
} satisfies DemoStep
