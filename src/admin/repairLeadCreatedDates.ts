import { documentId, limitTo, orderBy, where } from '@/core/database/documents'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { leadPath, leadsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { nowIso } from '@/core/time/today'
import { db, readList, runBatch } from '@/platform/database'

const tolerableMs = 12 * 3_600_000
const leadsInRead = 200

/** The moment of the oldest entry, when the client's date of creation is later by more than half a day or earlier. */
export function repairedDate(lead: LeadFields): string | null {
  const created = odczytajCzasMs(lead.createdAt)
  const times = toHistoryArray(lead.history).map(({ date }) => Date.parse(date))
  const oldest = Math.min(...times.filter((time) => !Number.isNaN(time)))
  if (created === null || !Number.isFinite(oldest) || Math.abs(created - oldest) <= tolerableMs) return null
  return nowIso(oldest)
}

/** Reads the whole records, since the list's copies have no history. Gives the number of repaired clients. */
export async function repairLeadCreatedDates(): Promise<number> {
  let repaired = 0
  let last = ''
  for (;;) {
    const page = await readList<LeadFields>(
      db,
      [leadsCollection],
      [where(documentId, '>', last), orderBy(documentId), limitTo(leadsInRead)],
    )
    const wrong = page.flatMap((lead) => {
      const createdAt = repairedDate(lead)
      return createdAt ? [{ id: lead.id, createdAt }] : []
    })
    if (wrong.length > 0) {
      await runBatch(db, (batch) => {
        for (const { id, createdAt } of wrong) batch.update(leadPath(id), { createdAt })
      })
    }
    repaired += wrong.length
    if (page.length < leadsInRead) return repaired
    last = page.at(-1)!.id
  }
}
