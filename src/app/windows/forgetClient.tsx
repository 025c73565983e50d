import { handleGdprForget } from '@/leads/gdpr/forgetClient'
import { OknoZapomnienia } from '@/leads/gdpr/OknoZapomnienia'
import type { BinderProps } from '../root'

export default function ForgetClient({ root }: BinderProps) {
  const { forgetLead, setForgetLead, setExpandedLeadId } = root
  if (!forgetLead) return null
  const client = forgetLead

  async function forget(typed: string) {
    if (!(await handleGdprForget(client, typed))) return
    setForgetLead(null)
    setExpandedLeadId(null)
  }
  return <OknoZapomnienia lead={forgetLead} onForget={forget} onClose={() => setForgetLead(null)} />
}
