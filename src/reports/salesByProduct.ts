import { isGroupPolicy } from '@/core/policies/policies'
import { policyCategoryIds, policyCategoryOf } from '@/core/policies/policyCategories'
import type { Sale } from '@/core/policies/sales'
import type { Lead } from '@/core/records/lead'
import type { PolicyCategoryId } from '@/core/records/policy'
import { salesWithin } from './statistics'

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
  /** Null for one who has left: his sales are in the totals alone. Undefined for a sale that doesn't count here. */
  kluczSprzedawcy: (sale: Sale, lead: Lead) => string | null | undefined
  ludzie: readonly { klucz: string; profil: readonly string[] }[]
}

/** The period's yearly premiums by kind of insurance. Every policy counts by itself. */
export function obliczSprzedazPoProduktach({ karty, odMs, doMs, kluczSprzedawcy, ludzie }: Input): SprzedazProduktow {
  const profiled = new Set(ludzie.flatMap(({ profil }) => profil))
  const kolumny = policyCategoryIds.filter((id) => profiled.has(id))
  const produkty = new Map(kolumny.map((id) => [id, { id, ile: 0, skladka: 0 }]))
  const agenci = new Map<string, SprzedazAgenta>(
    ludzie.map(({ klucz }) => [klucz, { klucz, produkty: {}, ile: 0, skladka: 0 }]),
  )
  const poza = { ile: 0, skladka: 0 }
  const razem = { ile: 0, skladka: 0 }

  for (const lead of karty) {
    for (const sale of salesWithin(lead, odMs, doMs)) {
      const seller = kluczSprzedawcy(sale, lead)
      const agent = seller && agenci.get(seller)
      if (!agent && seller !== null) continue
      const id = policyCategoryOf(sale.policy, isGroupPolicy(lead, sale.policy))
      const column = produkty.get(id)
      const own = agent && column && (agent.produkty[id] ??= { ile: 0, skladka: 0 })
      for (const sum of [razem, agent, column ?? poza, own]) {
        if (!sum) continue
        sum.ile++
        sum.skladka += sale.premium
      }
    }
  }
  return { kolumny, produkty: [...produkty.values()], agenci: [...agenci.values()], poza, razem }
}
