import { handleSubmitComplaint } from '@/exchange/resale/submitComplaint'
import { OknoReklamacji } from '@/exchange/resale/OknoReklamacji'
import { db } from '@/platform/database'
import type { BinderProps } from '../root'

export default function MarketComplaint({ root }: BinderProps) {
  const { complaintLead, setComplaintLead, setExpandedLeadId, user } = root
  if (!complaintLead) return null

  async function submit(complaint: { reason: string; note: string }) {
    if (!complaintLead || !(await handleSubmitComplaint(db, user.email, complaintLead, complaint))) return
    setComplaintLead(null)
    setExpandedLeadId(null)
  }
  return <OknoReklamacji complaintLead={complaintLead} onSubmit={submit} onClose={() => setComplaintLead(null)} />
}
