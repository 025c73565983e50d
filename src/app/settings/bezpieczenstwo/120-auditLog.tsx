import { AuditLog } from '@/leads/gdpr/AuditLog'
import { handleGdprExport } from '@/leads/gdpr/exportClientData'
import type { BinderProps } from '../../root'

export default function OfficeJournal({ root }: BinderProps) {
  const { user, currentOrgData, getDisplayName, setForgetLead } = root
  return (
    <AuditLog
      orgId={user.orgId}
      viewer={user}
      office={currentOrgData}
      nameOf={getDisplayName}
      onExport={(lead) => handleGdprExport(root, lead)}
      onForget={setForgetLead}
    />
  )
}
