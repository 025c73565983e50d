import { OknoWykrywacza } from '@/claims/detector/OknoWykrywacza'
import type { BinderProps } from '../root'

export default function Detector({ root }: BinderProps) {
  const { user, adviserOf, detectorLead, setDetectorLead, openedLeads } = root
  if (!detectorLead) return null
  return (
    <OknoWykrywacza
      lead={openedLeads[detectorLead.id] ?? detectorLead}
      author={user}
      adviser={adviserOf(detectorLead)}
      onClose={() => setDetectorLead(null)}
    />
  )
}
