import { handleGdprForget } from '@/leads/gdpr/forgetClient'
import { OknoZapomnienia } from '@/leads/gdpr/OknoZapomnienia'
import type { BinderProps } from '../root'

export default function ForgetClient({ root }: BinderProps) {
  const { forgetLead, setForgetLead, closeLeads, getDisplayName } = root
  if (!forgetLead) return null
  const client = forgetLead

  async function forget(typed: string, others: readonly string[]) {
    if (!(await handleGdprForget(client, typed, others))) return
    setForgetLead(null)
    closeLeads([client.id])
  }
  return (
    <OknoZapomnienia lead={forgetLead} nameOf={getDisplayName} onForget={forget} onClose={() => setForgetLead(null)} />
  )
}
