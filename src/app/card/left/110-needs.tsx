import { NeedsAnalysisCardSection } from '@/needs/card/NeedsAnalysisCardSection'
import type { CardBinderProps } from '../../root'

export default function Needs({ root, card }: CardBinderProps) {
  const { setNeedsLead, setNeedsVersion, requestConfirm, setAiToast } = root
  return (
    <NeedsAnalysisCardSection
      lead={card.lead}
      requestConfirm={requestConfirm}
      setAiToast={setAiToast}
      onPrzygotuj={(lead, version) => {
        setNeedsVersion(version)
        setNeedsLead(lead)
      }}
    />
  )
}
