import { type SetStateAction, useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { consentsCollection } from '@/core/database/paths'
import type { ConsentRecord, LoadedLead } from '@/core/records/lead'
import { db, readList, where } from '@/platform/database'
import { useOnChange } from '../state/useOnChange'

/** What the open card needs beside its lead. `lead` is the copy on screen: a hidden note never reaches the draft. */
export function useOpenedCard(leadId: string | null, lead: LoadedLead | undefined) {
  const [leadConsents, setLeadConsents] = useState<Record<string, Stored<ConsentRecord>[]>>({})
  const [stickyDraft, setStickyDraft] = useState<string | null>(null)
  const storedNote = lead?.stickyNote ?? ''

  useOnChange(leadId, () => setStickyDraft(null))
  // Once saved or taken back, the draft gives way: a colleague's later change must show, and not be overwritten.
  if (stickyDraft === storedNote) setStickyDraft(null)

  useEffect(() => {
    if (!leadId) return
    readList<ConsentRecord>(db, [consentsCollection], [where('leadId', '==', leadId)]).then(
      (consents) => {
        const newestFirst = consents.toSorted((a, b) => Date.parse(b.registeredAt) - Date.parse(a.registeredAt))
        setLeadConsents((known) => ({ ...known, [leadId]: newestFirst }))
      },
      (error: unknown) => console.warn('Błąd sprawdzania istniejących zgód RODO:', error),
    )
  }, [leadId])

  return {
    leadConsents,
    setLeadConsents,
    currentStickyNote: stickyDraft ?? storedNote,
    setCurrentStickyNote: (change: SetStateAction<string>) =>
      setStickyDraft((draft) => (typeof change === 'function' ? change(draft ?? storedNote) : change)),
  }
}
