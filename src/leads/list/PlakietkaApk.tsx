import { FileWarning } from 'lucide-react'
import { type ApkUst, etykietaStanuApk, grupaStanuApk, opisStanuApk, ustalStanApk } from '@/core/leads/needsState'
import type { LoadedLead } from '@/core/records/lead'
import { Badge } from '@/ui/Badge'
import { needsTone } from '../needsTone'

/** Says what a sale's needs analysis lacks; nothing when it is in order. */
export function PlakietkaApk({ lead, ust }: { lead: LoadedLead; ust: ApkUst }) {
  const state = ustalStanApk(lead, ust)
  if (!state || grupaStanuApk(state) === 'ok') return null
  return (
    <Badge tone={needsTone(state)} icon={FileWarning} title={opisStanuApk(state)} className="bg-current/11! uppercase">
      {etykietaStanuApk(state)}
    </Badge>
  )
}
