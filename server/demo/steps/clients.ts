/*
 * Stores the generated clients under their own ids, then all their calls under random ids; later
 * steps update these same lead records.
 */
import { callEventsCollection, leadPath } from '@/core/database/paths'
import { type DemoStep, storeAll } from '../demoStep'

export default {
  order: 20,
  async fill({ documents, clients, random }) {
    const calls = clients.flatMap((client) => client.calls)
    await storeAll(
      documents,
      clients.map(({ id, lead }) => [leadPath(id), lead]),
    )
    await storeAll(
      documents,
      calls.map((call) => [[callEventsCollection, random.id()], call]),
    )
  },
} satisfies DemoStep
