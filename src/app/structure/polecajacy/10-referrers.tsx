import { PolecajacyPodgladDyrektora } from '@/referrers/PolecajacyPodgladDyrektora'
import type { StructureBinderProps } from '../../root'

export default function Referrers({ root, biura }: StructureBinderProps) {
  return <PolecajacyPodgladDyrektora biura={biura} requestConfirm={root.requestConfirm} />
}
