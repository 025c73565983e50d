import { useEffect, useState } from 'react'
import { auditLogsCollection } from '@/core/database/paths'
import type { Stored } from '@/core/database/documents'
import type { AuditLogEntry } from '@/core/records/auditLogEntry'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { errorMessage } from '@/core/texts/userError'
import { type Database, limitTo, orderBy, readList, where } from '@/platform/database'

export const limitDziennikaDostepu = 50

export interface JournalEntry extends Stored<AuditLogEntry> {
  /** 0 when its time cannot be read. */
  ms: number
}

interface Journal {
  /** Of all offices, newest first. */
  entries: readonly JournalEntry[]
  /** The offices whose journal could not be read. */
  failed: readonly string[]
}

async function readJournal(db: Database, orgIds: readonly string[]): Promise<Journal> {
  const asked = await Promise.allSettled(
    orgIds.map((orgId) =>
      readList<AuditLogEntry>(
        db,
        [auditLogsCollection],
        [where('orgId', '==', orgId), orderBy('timestamp', 'desc'), limitTo(limitDziennikaDostepu)],
      ),
    ),
  )
  const failed = orgIds.filter((orgId, place) => {
    const outcome = asked[place]
    if (outcome.status === 'rejected') console.warn('[Struktura] dziennik', orgId, errorMessage(outcome.reason))
    return outcome.status === 'rejected'
  })
  const entries = asked
    .flatMap((outcome) => (outcome.status === 'fulfilled' ? outcome.value : []))
    .map((entry) => ({ ...entry, ms: odczytajCzasMs(entry.timestamp) ?? 0 }))
    .sort((one, other) => other.ms - one.ms)
  return { entries, failed }
}

/** The newest entries of every office's journal. While they are read anew, the old ones stay. */
export function useStructureJournal(db: Database, orgIds: readonly string[]) {
  const [journal, setJournal] = useState<Journal>({ entries: [], failed: [] })
  const [isLoading, setIsLoading] = useState(true)
  const [round, setRound] = useState(0)
  const offices = orgIds.join(',')

  useEffect(() => {
    let isWanted = true
    void readJournal(db, offices.split(',').filter(Boolean)).then((read) => {
      if (!isWanted) return
      setJournal(read)
      setIsLoading(false)
    })
    return () => {
      isWanted = false
    }
  }, [db, offices, round])

  function reload() {
    setIsLoading(true)
    setRound((count) => count + 1)
  }
  return { ...journal, isLoading, reload }
}
