import { type Dispatch, type SetStateAction, useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { consentsCollection } from '@/core/database/paths'
import type { ConsentRecord, LoadedLead } from '@/core/records/lead'
import type { StickyChange } from '@/leads/keptNotes'
import { db, readList, where } from '@/platform/database'

interface StickyState {
  sticky: StickyChange | null
  setSticky: Dispatch<SetStateAction<StickyChange | null>>
  /** Also for words that come late. */
  changeSticky: Dispatch<SetStateAction<StickyChange | null>>
}

/** What the open card needs beside its lead. `lead` is the copy on screen: a hidden note never reaches the draft. */
export function useOpenedCard(
  leadId: string | null,
  lead: LoadedLead | undefined,
  { sticky, setSticky, changeSticky }: StickyState,
) {
  const [leadConsents, setLeadConsents] = useState<Record<string, Stored<ConsentRecord>[]>>({})
  const storedNote = lead?.stickyNote ?? ''

  // Once saved or taken back, the draft gives way: a colleague's later change must show, and not be overwritten.
  if (lead && sticky?.text === storedNote) setSticky(null)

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
    currentStickyNote: sticky?.text ?? storedNote,
    setCurrentStickyNote: (change: SetStateAction<string>) =>
      changeSticky((draft) => {
        const { text, over } = draft ?? { text: storedNote, over: storedNote }
        return { text: typeof change === 'function' ? change(text) : change, over }
      }),
  }
}
