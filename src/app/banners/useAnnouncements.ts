import { useSyncExternalStore } from 'react'
import { orderBy, type Stored } from '@/core/database/documents'
import { announcementsCollection, dataPath } from '@/core/database/paths'
import type { SystemAnnouncement } from '@/core/records/systemConfig'
import { parseStoredJson, readStored, writeStored } from '@/platform/deviceStore'
import { useList } from '@/ui/useLive'

export type Announcement = Stored<SystemAnnouncement>

const storeKey = 'kelvo_read_announcements'

// The browser tells only the other tabs of a change to its storage, so this tab is told by hand.
export function storeReadAnnouncements(ids: readonly string[]): void {
  writeStored(storeKey, JSON.stringify(ids))
  window.dispatchEvent(new StorageEvent('storage', { key: storeKey }))
}

function onStorageChange(notify: () => void) {
  window.addEventListener('storage', notify)
  return () => window.removeEventListener('storage', notify)
}

/** All announcements, the newest first, and which of them were read on this device. */
export function useAnnouncements(): { records: Announcement[]; readIds: string[] } {
  const { records } = useList<SystemAnnouncement>(dataPath(announcementsCollection), [orderBy('createdAt', 'desc')])
  const stored = useSyncExternalStore(onStorageChange, () => readStored(storeKey))
  return { records, readIds: parseStoredJson<string[]>(stored, []) }
}
