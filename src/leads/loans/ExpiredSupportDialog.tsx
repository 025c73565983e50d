import { Hourglass } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { longestClosingNote } from '@/core/leads/leadLoans'
import type { LeadLoan } from '@/core/records/lead'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'
import { useWordsInRow } from '@/ui/useWordsInRow'

interface Props {
  /** Those that still lack their note; the first is asked about. */
  loans: readonly Stored<LeadLoan>[]
  onSave: (loan: Stored<LeadLoan>, note: string) => Promise<void>
}

const shortestNote = 3

/** It cannot be closed: the owner is owed a word on what was done. */
export function ExpiredSupportDialog({ loans: [loan, ...others], onSave }: Props) {
  // By loan, since a refused save brings its loan back. A client who is lent again keeps its id.
  const [notes, setNotes] = useState<Record<string, string>>({})
  if (!loan) return null
  const key = `${loan.id} ${loan.createdAt}`

  return (
    <ClosingNote
      key={key}
      loan={loan}
      othersCount={others.length}
      note={notes[key] ?? ''}
      onChange={(note) => setNotes({ ...notes, [key]: note })}
      onSave={onSave}
    />
  )
}

interface NoteProps extends Pick<Props, 'onSave'> {
  loan: Stored<LeadLoan>
  othersCount: number
  note: string
  onChange: (note: string) => void
}

function ClosingNote({ loan, othersCount, note, onChange, onSave }: NoteProps) {
  const { t } = useText('app')
  const [isSending, setSending] = useState(false)
  // The owner may lend the client again meanwhile, and then nobody is asked.
  useWordsInRow(loan.leadName ?? '', note, isSending)

  async function save() {
    setSending(true)
    await onSave(loan, note)
    setSending(false)
  }

  return (
    <Dialog
      icon={Hourglass}
      title={t('supportExpiredTitle')}
      submitLabel={t('supportExpiredSave')}
      submitDisabled={note.trim().length < shortestNote}
      onSubmit={save}
    >
      <p className="text-soft">{t('supportExpiredText', { name: loan.leadName || '—' })}</p>
      <PoleTekstowe
        podpowiedz={t('supportExpiredPlaceholder')}
        wiersze={5}
        maxLength={longestClosingNote}
        value={note}
        onChange={onChange}
      />
      {othersCount > 0 && <p className="caption">{t('supportExpiredMore', { count: othersCount })}</p>}
    </Dialog>
  )
}
