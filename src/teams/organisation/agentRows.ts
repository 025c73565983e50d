// Everybody of all offices in one table.
import { searched, searchTest } from '@/ui/nameSearch'
import { nazwaLubEmail } from '@/core/people/people'
import type { WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { TableSort } from '@/ui/Table'

export interface AgentRow extends WynikOsoby {
  orgId: string
  biuro: string
}

/** In the order of the offices. */
export function agentRows({
  listaBiur,
  wyniki,
  nazwaBiura,
}: Pick<WynikiStruktury, 'listaBiur' | 'wyniki' | 'nazwaBiura'>): AgentRow[] {
  return listaBiur.flatMap((orgId) =>
    (wyniki[orgId]?.wynik.lista ?? []).map((person) => ({ ...person, orgId, biuro: nazwaBiura(orgId) })),
  )
}

export const kluczeSortowaniaAgentow: Record<string, (row: AgentRow) => string | number> = {
  imie: ({ osoba }) => nazwaLubEmail(osoba).toLowerCase(),
  biuro: ({ biuro }) => biuro.toLowerCase(),
  cel: ({ cel, skladka }) => (cel ? skladka / cel : -1),
  skladka: ({ skladka }) => skladka,
  prognoza: ({ prognoza }) => prognoza,
  polisy: ({ polisy }) => polisy,
  tel: ({ telefony, spotkania }) => telefony + spotkania,
  klienci: ({ klienci }) => klienci,
  odn: ({ odnBezKontaktu, odnowienia }) => odnBezKontaktu * 1000 + odnowienia.length,
}

/** Rows with equal values keep their order. */
export function shownAgents(
  rows: readonly AgentRow[],
  { orgId, search, sort }: { orgId: string; search: string; sort: TableSort },
): AgentRow[] {
  const isFound = searchTest(search)
  const valueOf = kluczeSortowaniaAgentow[sort.key]
  const compare = (one: AgentRow, other: AgentRow) => {
    const [a, b] = [valueOf(one), valueOf(other)]
    return a > b ? 1 : a < b ? -1 : 0
  }
  return rows
    .filter(
      (row) =>
        (!orgId || row.orgId === orgId) && isFound(searched([nazwaLubEmail(row.osoba), row.osoba.email, row.biuro])),
    )
    .sort((one, other) => (sort.descending ? compare(other, one) : compare(one, other)))
}
