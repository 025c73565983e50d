import { useState } from 'react'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { RadioGroup } from '@/ui/RadioGroup'
import { useText } from '@/ui/useText'
import { callLeadHub } from '../hubService'
import { withReport } from '../withReport'

interface Props {
  leadId: string
  name: string | undefined
  onClose: () => void
}

const shortestReasons = 3

export function DecisionDialog({ leadId, name, onClose }: Props) {
  const { t } = useText('sek.GieldaKonsola')
  const [verdict, setVerdict] = useState<'' | 'tak' | 'nie'>('')
  const [uzasadnienie, setUzasadnienie] = useState('')

  async function decide() {
    const decision = { akcja: 'reklamacja', leadId, uznana: verdict === 'tak', uzasadnienie }
    if (await withReport(callLeadHub('gieldaOperator', decision), t('rozpatrzono'))) onClose()
  }

  return (
    <Dialog
      needsConnection
      title={t('decyzja')}
      subtitle={name}
      submitLabel={t('zapiszDecyzje')}
      submitDisabled={!verdict || uzasadnienie.trim().length < shortestReasons}
      onSubmit={decide}
      onClose={onClose}
    >
      <RadioGroup
        label={t('decyzja')}
        options={[
          { value: 'tak', label: t('uznaj'), hint: t('uznajOpis') },
          { value: 'nie', label: t('odrzuc'), hint: t('odrzucOpis') },
        ]}
        value={verdict}
        onChange={setVerdict}
      />
      <PoleTekstowe
        etykieta={t('uzasadnienie')}
        wiersze={3}
        maxLength={2000}
        value={uzasadnienie}
        onChange={setUzasadnienie}
      />
    </Dialog>
  )
}
