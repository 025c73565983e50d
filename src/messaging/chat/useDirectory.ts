// Who belongs to the structure, and who of the people outside the office is online.
import { useEffect, useState } from 'react'
import { isRealOfficeId } from '@/core/people/roles'
import type { KsiazkaAdresowa } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { pobierzKsiazkeAdresowa, pobierzObecnosc } from '@/platform/orgChat'
import { usePageVisible } from '@/ui/usePageVisible'
import { statusPollIntervalMs } from '../presence'

export function useDirectory({ uid, orgId, externalContacts }: SessionUser, isOpen: boolean) {
  const [book, setBook] = useState<KsiazkaAdresowa | null>(null)
  const [hasFailed, setFailed] = useState(false)
  const [lastSeen, setLastSeen] = useState<Record<string, string>>({})
  const isVisible = usePageVisible()
  const wantsBook = isOpen && !book && !hasFailed && isRealOfficeId(orgId)
  const wantsPresence = isOpen && isVisible && (book?.tryb === 'struktura' || !!externalContacts?.length)

  useEffect(() => {
    if (!wantsBook) return
    let isWanted = true
    pobierzKsiazkeAdresowa(uid).then(
      (answer) => isWanted && setBook(answer),
      (error: unknown) => {
        console.warn('[czat] książka adresowa:', error)
        if (isWanted) setFailed(true)
      },
    )
    return () => {
      isWanted = false
    }
  }, [wantsBook, uid])

  useEffect(() => {
    if (!wantsPresence) return
    let isWanted = true
    const ask = () =>
      pobierzObecnosc(uid).then(
        (answer) => isWanted && setLastSeen(answer),
        (error: unknown) => console.warn('[czat] obecność z serwera:', error),
      )
    void ask()
    const timer = setInterval(ask, statusPollIntervalMs)
    return () => {
      isWanted = false
      clearInterval(timer)
    }
  }, [wantsPresence, uid])

  return { book, lastSeen }
}
