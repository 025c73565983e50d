import { UserRoundX } from 'lucide-react'
import { useState } from 'react'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { type ClientToForget, confirmsForgetting } from './forgetClient'

interface Props {
  lead: ClientToForget
  /** Closes the window once the client is erased. */
  onForget: (typed: string) => Promise<void>
  onClose: () => void
}

export function OknoZapomnienia({ lead, onForget, onClose }: Props) {
  const { t } = useText()
  const [typed, setTyped] = useState('')
  const word = t('sek.OknoZapomnienia.usuwam')

  return (
    <Dialog
      icon={UserRoundX}
      title={t('gdpr.forgetModalTitle')}
      subtitle={lead.name || lead.fullName}
      submitLabel={t('gdpr.forgetConfirmBtn')}
      submitDanger
      submitDisabled={!confirmsForgetting(typed)}
      onSubmit={() => onForget(typed)}
      onClose={onClose}
    >
      <Banner tone="danger">{t(lead.saleId ? 'myMarket.forgetSold' : 'gdpr.forgetWarning')}</Banner>
      <Field label={t('gdpr.forgetConfirmLabel', { word })} required>
        <TextInput autoComplete="off" placeholder={word} value={typed} onChange={setTyped} />
      </Field>
    </Dialog>
  )
}
