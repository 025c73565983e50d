import { NeedsAnalysisCardSection } from '@/needs/card/NeedsAnalysisCardSection'
import { StanApkKlienta } from '@/needs/compliance/StanApkKlienta'
import type { CardBinderProps } from '../../root'

export default function Needs({ root, card }: CardBinderProps) {
  const { user, apkUst, setNeedsLead, setNeedsVersion, requestConfirm, setAiToast } = root
  return (
    <NeedsAnalysisCardSection
      id={card.anchors.needs}
      lead={card.lead}
      state={<StanApkKlienta lead={card.lead} ust={apkUst} user={user} />}
      requestConfirm={requestConfirm}
      setAiToast={setAiToast}
      onPrzygotuj={(lead, version) => {
        setNeedsVersion(version)
        setNeedsLead(lead)
      }}
    />
  )
}
