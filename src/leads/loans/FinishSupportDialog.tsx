import { LifeBuoy } from 'lucide-react'
import { useState } from 'react'
import { longestClosingNote } from '@/core/leads/leadLoans'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'

interface Props {
  /** Closes the window once the loan has ended. */
  onFinish: (summary: string) => Promise<void>
  onClose: () => void
}

export function FinishSupportDialog({ onFinish, onClose }: Props) {
  const { t } = useText()
  const [summary, setSummary] = useState('')

  return (
    <Dialog
      icon={LifeBuoy}
      title={t('app.finishSupportTitle')}
      submitLabel={t('app.supportFinishBtn')}
      submitDisabled={!summary.trim()}
      onSubmit={() => onFinish(summary)}
      onClose={onClose}
    >
      <p className="text-soft">{t('sek.App.zamykaszAktywnaProsbeOWsparcieDla')}</p>
      <PoleTekstowe
        etykieta={t('app.supportSummaryLabel')}
        podpowiedz={t('app.supportSummaryPlaceholder')}
        wiersze={4}
        maxLength={longestClosingNote}
        value={summary}
        onChange={setSummary}
      />
    </Dialog>
  )
}
