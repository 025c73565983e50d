import { fileComplaint } from '@/exchange/hubService'
import { OknoReklamacji } from '@/exchange/resale/OknoReklamacji'
import { withReport } from '@/exchange/withReport'
import { useText } from '@/ui/useText'
import type { BinderProps } from '../root'

export default function MarketComplaint({ root }: BinderProps) {
  const { t } = useText('sek.wsparcieICzat')
  const { complaintLead, setComplaintLead, closeLeads } = root
  if (!complaintLead) return null
  const { id } = complaintLead

  async function submit({ reason, note }: { reason: string; note: string }) {
    if (!(await withReport(fileComplaint(id, reason, note), t('zgloszenieWyslane')))) return
    setComplaintLead(null)
    closeLeads([id])
  }
  return <OknoReklamacji complaintLead={complaintLead} onSubmit={submit} onClose={() => setComplaintLead(null)} />
}
