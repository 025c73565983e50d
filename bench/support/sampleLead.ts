/*
 * Makes random Polish filler text and leads for the benchmarks. `pick` draws one item, `sentence`
 * joins such draws, and `sampleLead` builds its texts from them, so the contents differ from run
 * to run while the number of words stays fixed.
 */
import type { TestPerson } from '@server/testing/startTestServer'

const words =
  'klient rozmowa polisa mieszkanie składka oferta spotkanie odnowienie kredyt piątek prosi oddzwonić'.split(' ')

export function pick<T>(items: readonly T[]): T {
  return items[Math.floor(Math.random() * items.length)]
}

export function sentence(length: number): string {
  return Array.from({ length }, () => pick(words)).join(' ')
}

/** About 2 KB, half of it history. */
export function sampleLead(agent: TestPerson, orgId: string) {
  // One moment serves the lead and its six history entries.
  const createdAt = new Date().toISOString()
  return {
    agentUid: agent.uid,
    agentEmail: agent.email,
    orgId,
    name: sentence(2),
    phone: `+48${600_000_000 + Math.floor(Math.random() * 1e8)}`,
    status: 'Nowy',
    deleted: false,
    createdAt,
    stickyNote: sentence(80),
    history: Array.from({ length: 6 }, () => ({
      date: createdAt,
      type: 'note',
      user: agent.email,
      content: sentence(10),
    })),
  }
}
