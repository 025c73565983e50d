import { etykietaStanuApk, ustalStanApk } from '@/core/leads/needsState'
import { needsTone } from '@/leads/needsTone'
import { NeedsAnalysisCardSection } from '@/needs/card/NeedsAnalysisCardSection'
import { StanApkKlienta } from '@/needs/compliance/StanApkKlienta'
import { Badge } from '@/ui/Badge'
import type { CardBinderProps } from '../../root'

export default function Needs({ root, card }: CardBinderProps) {
  const { user, apkUst, setNeedsLead, setNeedsVersion, requestConfirm, setAiToast } = root
  const state = apkUst.pilnuj && ustalStanApk(card.lead, apkUst)
  return (
    <NeedsAnalysisCardSection
      id={card.anchors.needs}
      lead={card.lead}
      state={<StanApkKlienta lead={card.lead} ust={apkUst} user={user} />}
      badge={state && <Badge tone={needsTone(state)}>{etykietaStanuApk(state)}</Badge>}
      requestConfirm={requestConfirm}
      setAiToast={setAiToast}
      onPrzygotuj={(lead, version) => {
        setNeedsVersion(version)
        setNeedsLead(lead)
      }}
    />
  )
}
