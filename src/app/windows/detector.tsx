import { OknoWykrywacza } from '@/claims/detector/OknoWykrywacza'
import type { BinderProps } from '../root'

export default function Detector({ root }: BinderProps) {
  const { user, detectorLead, setDetectorLead, openedLeads } = root
  if (!detectorLead) return null
  return (
    <OknoWykrywacza
      lead={openedLeads[detectorLead.id] ?? detectorLead}
      user={user}
      orgId={user.orgId ?? ''}
      onClose={() => setDetectorLead(null)}
    />
  )
}
