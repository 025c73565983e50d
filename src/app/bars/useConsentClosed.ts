import { useEffect, useState } from 'react'
import { supportAccessCollection } from '@/core/database/paths'
import { db, listenDocument } from '@/platform/database'

/** At the very end of its time a consent runs out; nobody has closed it. */
const runningOutMs = 2000

/** Whether the visited person has taken back the consent, which would have held until then. */
export function useConsentClosed(uid: string, endsAt: number | null): boolean {
  const [isClosed, setIsClosed] = useState(false)
  useEffect(() => {
    const close = () => setIsClosed(endsAt !== null && Date.now() < endsAt - runningOutMs)
    return listenDocument(
      db,
      [supportAccessCollection, uid],
      // The device's copy may be of an earlier visit.
      ({ record, fromCache }) => !record && !fromCache && close(),
      // With the consent ends the right to read it.
      close,
    )
  }, [uid, endsAt])
  return isClosed
}
