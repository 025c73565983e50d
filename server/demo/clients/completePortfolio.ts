import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { isGroupClient, newMember, policyMembers } from '@/core/policies/policies'
import { buy, type Scene } from './clientEvents'
import { inventName } from './inventContact'
import { type ProductKey, products } from './products'

const employees = 200
const companyProducts: readonly ProductKey[] = ['business', 'fleet', 'group']

/** One agent's book holds a policy of every kind, and one large company. */
export function completePortfolio(scenes: readonly Scene[]): void {
  const buyers = scenes.filter(({ lead }) => lead.status === statusSprzedana)
  const held = new Set(buyers.flatMap(({ lead }) => lead.policies?.map(({ policyCategory }) => policyCategory)))
  const missing = (Object.keys(products) as ProductKey[]).filter((key) => !held.has(products[key].category))
  for (const key of missing) {
    const fitting = buyers.filter(({ lead }) => isGroupClient(lead) === companyProducts.includes(key))
    const buyer = fitting.toSorted((a, b) => policyCount(a) - policyCount(b))[0]
    if (buyer) buy(buyer, buyer.lead.history.at(-1)!.date, key)
  }
  employMany(buyers)
}

function policyCount({ lead }: Scene): number {
  return lead.policies?.length ?? 0
}

function employMany(buyers: readonly Scene[]): void {
  for (const { lead, random } of buyers) {
    const policy = lead.policies?.find(({ policyCategory }) => policyCategory === 'group')
    if (!policy) continue
    const twoDigits = (most: number) => String(random.between(1, most)).padStart(2, '0')
    const [decisionMaker, ...known] = policyMembers(policy)
    const people = Array.from({ length: employees - 1 }, (_, place) =>
      newMember(
        known[place]?.name ?? inventName(random),
        random.pick(['Podstawowy', 'Podstawowy', 'Rozszerzony']),
        `${random.between(1962, 2004)}-${twoDigits(12)}-${twoDigits(28)}`,
      ),
    )
    policy.members = [decisionMaker, ...people]
    policy.premium = (employees * 12 * 58).toFixed(2)
    if (lead.activePolicy === policy) lead.amount = policy.premium
    return
  }
}
