import { isGroupClient } from '@/core/policies/policies'
import { policyCategoryIds, policyCategoryOf } from '@/core/policies/policyCategories'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { readMoney } from '@/core/readAmounts'
import type { Lead } from '@/core/records/lead'
import type { Policy, PolicyCategoryId } from '@/core/records/policy'
import { parsujDate } from '@/core/time/readTimes'
import { saleTimeOf } from './leadDigest'
import { sprzedazWOkresie } from './statistics'

export interface SprzedazIle {
  ile: number
  skladka: number
}

export interface SprzedazAgenta extends SprzedazIle {
  klucz: string
  /** Only what he sold. */
  produkty: Partial<Record<PolicyCategoryId, SprzedazIle>>
}

export interface SprzedazProduktow {
  kolumny: PolicyCategoryId[]
  produkty: ({ id: PolicyCategoryId } & SprzedazIle)[]
  agenci: SprzedazAgenta[]
  /** Of kinds that nobody says he sells, which have no column. */
  poza: SprzedazIle
  razem: SprzedazIle
}

interface Input {
  karty: readonly Lead[]
  odMs: number
  doMs: number
  kluczAgenta: (lead: Lead) => string | null | undefined
  ludzie: readonly { klucz: string; profil: readonly string[] }[]
}

/** The period's yearly premiums by kind of insurance. Every policy counts on the day its cover starts. */
export function obliczSprzedazPoProduktach({ karty, odMs, doMs, kluczAgenta, ludzie }: Input): SprzedazProduktow {
  const profiled = new Set(ludzie.flatMap(({ profil }) => profil))
  const kolumny = policyCategoryIds.filter((id) => profiled.has(id))
  const produkty = new Map(kolumny.map((id) => [id, { id, ile: 0, skladka: 0 }]))
  const agenci = new Map<string, SprzedazAgenta>(
    ludzie.map(({ klucz }) => [klucz, { klucz, produkty: {}, ile: 0, skladka: 0 }]),
  )
  const poza = { ile: 0, skladka: 0 }
  const razem = { ile: 0, skladka: 0 }

  for (const lead of karty) {
    if (lead.deleted || lead.isSystemHidden || lead.status !== statusSprzedana) continue
    const agent = agenci.get(kluczAgenta(lead) ?? '')
    if (!agent) continue
    for (const { policy, skladka } of soldPolicies(lead, odMs, doMs)) {
      const id = policyCategoryOf(policy, isGroupClient(lead))
      const column = produkty.get(id)
      const own = column && (agent.produkty[id] ??= { ile: 0, skladka: 0 })
      for (const sum of [razem, agent, column ?? poza, own]) {
        if (!sum) continue
        sum.ile++
        sum.skladka += skladka
      }
    }
  }
  return { kolumny, produkty: [...produkty.values()], agenci: [...agenci.values()], poza, razem }
}

interface SoldPolicy {
  policy: Policy | null | undefined
  skladka: number
}

function soldPolicies(lead: Lead, od: number, doMs: number): SoldPolicy[] {
  if (!lead.policies?.length) {
    const sale = sprzedazWOkresie(lead, od, doMs)
    return sale ? [{ policy: lead.activePolicy, skladka: sale.skladka }] : []
  }
  const soldOn = saleTimeOf(lead)
  return lead.policies
    .filter((policy) => {
      const time = dataStartuPolisy(policy) ?? soldOn
      return policy.policyStatus !== 'resignation' && time !== null && time >= od && time <= doMs
    })
    .map((policy) => ({ policy, skladka: readMoney(policy.premium) ?? 0 }))
}

/** The device's midnight of the day on which the cover starts. */
export function dataStartuPolisy({ startDate }: Pick<Policy, 'startDate'>): number | null {
  return parsujDate(/^\d{4}-\d{2}-\d{2}/.exec(startDate ?? '')?.[0])
}
