import { useState } from 'react'
import { translate, withColon } from '@/core/texts/text'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'

interface Props {
  /** Of a client who is still known. */
  name: string | undefined
  onSubmit: (complaint: { reason: string; note: string }) => Promise<boolean>
  onClose: () => void
}

const reasonKeys = [
  'myMarket.reasonNoAnswer',
  'myMarket.reasonWrongNumber',
  'myMarket.reasonNoNeed',
  'myMarket.reasonOther',
]
const longestDictation = 1500

export function MarketComplaintDialog({ name, onSubmit, onClose }: Props) {
  const { t } = useText()
  // The stored reason is the text that the buyer saw.
  const reasons = reasonKeys.map((key) => translate(key))
  const [reason, setReason] = useState(reasons[0])
  const [note, setNote] = useState('')
  const [error, setError] = useState('')

  async function submit() {
    if (!note.trim()) return setError(t('sek.MyMarketDashboard.proszeOpisacKrotkoPowodReklamacji'))
    setError('')
    if (await onSubmit({ reason, note })) onClose()
  }

  return (
    <Dialog
      needsConnection
      title={t('myMarket.complaintTitle')}
      subtitle={name && `${withColon(t('myMarket.complaintFor'))} ${name}`}
      submitLabel={t('myMarket.submitComplaint')}
      onSubmit={submit}
      onClose={onClose}
    >
      <Field label={t('myMarket.reason')}>
        <Select options={reasons.map((value) => ({ value, label: value }))} value={reason} onChange={setReason} />
      </Field>
      <PoleTekstowe
        etykieta={t('myMarket.describeIssue')}
        podpowiedz={t('myMarket.issuePlaceholder')}
        wiersze={4}
        max={longestDictation}
        error={error}
        value={note}
        onChange={setNote}
      />
    </Dialog>
  )
}
