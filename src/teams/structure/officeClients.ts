// The clients of an office as its structure's director may see them.
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { isContact, toHistoryArray } from '@/core/leads/leadHistory'
import { nazwaKlientaZOchrona } from '@/core/leads/maskLead'
import { searched, searchTest } from '@/ui/nameSearch'
import { nazwaLubEmail } from '@/core/people/people'
import type { HistoryEntry, Lead } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { czasUtworzenia, indeksLudzi, type OsobaBiura, osobaLeada } from '@/reports/statistics'
import { ostatniKontakt } from '@/reports/leadDigest'

export interface OfficeClient {
  id: string
  nazwa: string
  status: string
  zrodlo: string
  opiekunId: string
  opiekun: string
  /** The last contact, or without one the day when he was added. */
  kiedy: number | null
  isSold: boolean
}

/** The most recently spoken to first. */
export function officeClients(karty: readonly Lead[], ludzie: readonly OsobaBiura[], ochrona: boolean): OfficeClient[] {
  const index = indeksLudzi(ludzie)
  const clients = karty.map((lead) => {
    const owner = osobaLeada(lead, index)
    return {
      id: lead.id,
      nazwa: nazwaKlientaZOchrona(lead, ochrona),
      status: lead.status ?? '',
      zrodlo: lead.source ?? '',
      opiekunId: owner?.id ?? '',
      opiekun: nazwaLubEmail(owner),
      kiedy: ostatniKontakt(lead) ?? czasUtworzenia(lead),
      isSold: lead.status === statusSprzedana,
    }
  })
  return clients.sort((one, other) => (other.kiedy ?? -Infinity) - (one.kiedy ?? -Infinity) || 0)
}

/** Looks only at what is shown, so a hidden surname finds nobody. */
export function clientsFound(clients: readonly OfficeClient[], agentId: string, search: string): OfficeClient[] {
  const isFound = searchTest(search)
  return clients.filter(
    ({ nazwa, opiekun, opiekunId, status, zrodlo }) =>
      (!agentId || opiekunId === agentId) && isFound(searched([nazwa, opiekun, status, zrodlo])),
  )
}

const mostEntries = 40

/** What people did with the client, newest first. */
export function shownHistory({ history }: Pick<Lead, 'history'>): HistoryEntry[] {
  return toHistoryArray(history)
    .filter((entry) => entry && isContact(entry) && odczytajCzasMs(entry.date) !== null)
    .sort((one, other) => odczytajCzasMs(other.date)! - odczytajCzasMs(one.date)!)
    .slice(0, mostEntries)
}
