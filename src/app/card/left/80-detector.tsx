import { PrzyciskWykrywacza } from '@/claims/detector/PrzyciskWykrywacza'
import type { CardBinderProps } from '../../root'

export default function Detector({ root, card }: CardBinderProps) {
  const { user, setDetectorLead } = root
  return <PrzyciskWykrywacza user={user} orgId={user.orgId ?? ''} lead={card.lead} onOpen={setDetectorLead} />
}
