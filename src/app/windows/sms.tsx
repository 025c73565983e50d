import { OknoSms } from '@/leads/contact/OknoSms'
import { handleSendRemoteSMS } from '@/leads/contact/sms'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Sms({ root }: BinderProps) {
  const { smsLead, smsText, setIsSmsModalOpen } = root
  const actions = useActions(root, { handleSendRemoteSMS })
  if (!smsLead) return null

  return (
    <OknoSms
      lead={smsLead}
      initialText={smsText}
      onSend={actions.handleSendRemoteSMS}
      onClose={() => setIsSmsModalOpen(false)}
    />
  )
}
