import { Hourglass } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { longestClosingNote } from '@/core/leads/leadLoans'
import type { LeadLoan } from '@/core/records/lead'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'

interface Props {
  /** Those that still lack their note; the first is asked about. */
  loans: readonly Stored<LeadLoan>[]
  onSave: (loanId: string, note: string) => Promise<void>
}

const shortestNote = 3

/** It cannot be closed: the owner is owed a word on what was done. */
export function ExpiredSupportDialog({ loans: [loan, ...others], onSave }: Props) {
  const { t } = useText('app')
  // By loan, since a refused save brings its loan back.
  const [notes, setNotes] = useState<Record<string, string>>({})
  if (!loan) return null
  const note = notes[loan.id] ?? ''

  return (
    <Dialog
      key={loan.id}
      icon={Hourglass}
      title={t('supportExpiredTitle')}
      submitLabel={t('supportExpiredSave')}
      submitDisabled={note.trim().length < shortestNote}
      onSubmit={() => onSave(loan.id, note)}
    >
      <p className="text-soft">{t('supportExpiredText', { name: loan.leadName || '—' })}</p>
      <PoleTekstowe
        podpowiedz={t('supportExpiredPlaceholder')}
        wiersze={5}
        maxLength={longestClosingNote}
        value={note}
        onChange={(text) => setNotes({ ...notes, [loan.id]: text })}
      />
      {others.length > 0 && <p className="caption">{t('supportExpiredMore', { count: others.length })}</p>}
    </Dialog>
  )
}
