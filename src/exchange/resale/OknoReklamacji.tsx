import { useState } from 'react'
import { complaintReasons } from '@/core/leads/marketLeads'
import type { Lead } from '@/core/records/lead'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'

const longestDictation = 1500

interface Props {
  complaintLead: Lead
  onSubmit: (complaint: { reason: string; note: string }) => unknown
  onClose: () => void
}

export function OknoReklamacji({ complaintLead, onSubmit, onClose }: Props) {
  const { t } = useText()
  const [reason, setReason] = useState('')
  const [note, setNote] = useState('')
  const [error, setError] = useState('')
  const [firstName = ''] = (complaintLead.name || complaintLead.fullName || '').split(' ')

  function submit() {
    if (!note.trim()) return setError(t('sek.MyMarketDashboard.proszeOpisacKrotkoPowodReklamacji'))
    setError('')
    return onSubmit({ reason, note })
  }

  return (
    <Dialog
      needsConnection
      title={t('sek.OknoReklamacji.formularzReklamacji')}
      subtitle={t('sek.OknoReklamacji.ochronaKupujacegoEscrow')}
      submitLabel={t('sek.OknoReklamacji.wyslijZgloszenieDoAdministracji')}
      submitDisabled={!reason}
      onSubmit={submit}
      onClose={onClose}
    >
      <Banner tone="warning">
        {[
          t('sek.OknoReklamacji.lead'),
          firstName.toUpperCase(),
          t('sek.OknoReklamacji.zostanieZablokowanyIPrzekazanyDoWeryfika'),
        ]
          .filter(Boolean)
          .join(' ')}
      </Banner>
      <Field label={t('sek.OknoReklamacji.glownyPowodReklamacji')} required>
        <Select
          placeholder={t('app.rejectionReasonSelect')}
          options={[...complaintReasons].map(([value, key]) => ({ value, label: t(key) }))}
          value={reason}
          onChange={setReason}
        />
      </Field>
      <PoleTekstowe
        required
        etykieta={t('sek.OknoReklamacji.krotkiOpisSytuacjiDowod')}
        podpowiedz={t('app.complaintNotePlaceholder')}
        wiersze={4}
        max={longestDictation}
        error={error}
        value={note}
        onChange={setNote}
      />
    </Dialog>
  )
}
