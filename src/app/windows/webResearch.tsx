import { ResearchResultModal } from '@/leads/research/ResearchResultModal'
import { db } from '@/platform/database'
import type { BinderProps } from '../root'

export default function WebResearch({ root }: BinderProps) {
  const { researchLead, setResearchLead, user } = root
  return (
    researchLead && (
      <ResearchResultModal researchLead={researchLead} user={user} db={db} onClose={() => setResearchLead(null)} />
    )
  )
}
