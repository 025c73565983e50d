/*
 * Creates two new agents, each with a profile, a support PIN and two sample leads, and then a book
 * of forty imported clients for agent3. Each agent's login comes first, because its uid and
 * address go into everything else about him. The imported clients are built one by one from a
 * random story, and their place in the book sets both their serial number and whether they have a
 * policy.
 */
import { importSource, statusSprzedana } from '@/core/leads/leadVocabulary'
import { leadPath, privateUsersCollection, userPath } from '@/core/database/paths'
import { drawSupportPin } from '@/core/people/supportPin'
import type { LeadFields } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { addDaysIso } from '@/core/time/days'
import { inventContact } from '../clients/inventContact'
import { inventPolicy } from '../clients/inventPolicy'
import { stories } from '../clients/stories'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'

const newAgents = { agent4: 'Tomasz Reszka', agent5: 'Oliwia Kmiecik' }
const importedClients = 40
/**
 * Serials run from 600_000 to 600_039, below those that leaver.ts starts at 700_000.
 */
const firstSerial = 600_000

/** Two agents who have not signed in yet, with their sample clients, and the book that Karolina has brought along. */
export default {
  order: 25,
  async fill(office) {
    const { documents, orgId, people, clock, random, addLogin } = office
    const createdAt = clock.moment(clock.workday(-1), 9 * 60)
    for (const [key, name] of Object.entries(newAgents)) {
      const { uid, email } = await addLogin(key, name)
      const profile: UserProfile = {
        ...{ name, email, role: 'Doradca', orgId, createdAt },
        ...{ addedBy: people.manager.email, demoSeeded: true },
      }
      // Fills in what the samples share and marks them as demo leads of this agent. The given
      // fields come last, so a sample could replace a default.
      const sample = (fields: LeadFields) => {
        const lead = { source: 'DEMO', isDemo: true, orgId, agentUid: uid, agentEmail: email, createdAt, ...fields }
        return [leadPath(random.id()), lead] as const
      }
      // The PIN goes into a separate collection under the same uid, not into the profile.
      await storeAll(documents, [
        [userPath(uid), profile],
        [[privateUsersCollection, uid], { supportPin: drawSupportPin() }],
        sample({ name: 'Anna Przykładowa', phone: '000 000 001', status: 'Nowy' }),
        sample({
          ...{ name: 'Piotr Szkoleniowy', phone: '000 000 004', status: statusSprzedana },
          activePolicy: { id: 'demo', insurer: 'DEMO', product: 'Polisa na życie', premium: 2160 },
        }),
      ])
    }
    const book = Array.from({ length: importedClients }, (_, place) => importedClient(office, place))
    await storeAll(
      documents,
      book.map((lead) => [leadPath(random.id()), lead]),
    )
  },
} satisfies DemoStep

/** As the import writes him: his policy counts from the day on which its cover began. */
function importedClient({ orgId, people: { agent3 }, clock, random }: DemoOffice, place: number): LeadFields {
  // The import happened after all the sales: this date also stands on the history entry, while the
  // purchases lie 40 to 700 days back.
  const createdAt = clock.moment(clock.workday(-2), 10 * 60)
  // Stories with firms are left out, and of the chosen story only the first product is used.
  const story = random.pick(stories.filter(({ firms }) => !firms))
  // Parsing stops at the first hyphen, so a day such as 2031-05-14 gives the year 2031.
  const contact = inventContact(story, firstSerial + place, Number.parseInt(clock.today), random)
  const soldOn = addDaysIso(clock.today, -random.between(40, 700))
  const invented = inventPolicy(story.products[0], contact, soldOn, clock, random)
  // The start of cover becomes the date of sale below, not the day drawn above. The default keeps
  // that field a string when the policy has no start.
  const { startDate = '', insurer, product, premium } = invented
  const policyType = `${insurer} - ${product}`
  // Of some the list told no more than that they had bought, so they count in no month.
  const isWithoutPolicy = place % 20 === 7
  // Places 7 and 27 of the forty get no activePolicy, yet they keep the sold status, the amount
  // and the policy type. The rest have the agent's uid as the seller.
  return {
    ...contact,
    ...{ source: importSource, status: statusSprzedana, amount: premium, premiumType: 'roczna', policyType },
    ...(isWithoutPolicy
      ? { soldAt: '' }
      : {
          activePolicy: {
            ...{ ...invented, paymentFrequency: 'annual', policyStatus: 'active' },
            ...{ soldAt: startDate, soldBy: agent3.uid },
          },
        }),
    ...{ orgId, agentUid: agent3.uid, agentEmail: agent3.email, createdAt, deleted: false, isSystemHidden: false },
    history: [
      {
        ...{ id: random.id(), date: createdAt, type: 'sold', user: agent3.email },
        content: `Zaciągnięto z pliku — klient ma już polisę (${policyType}), dodany bezpośrednio do portfela.`,
      },
    ],
    ...{ meetings: [], documents: [] },
  }
}
