import { PanelPuliGieldy } from '@/exchange/pool/PanelPuliGieldy'
import type { TeamBinderProps } from '../../root'

export default function OfficePool({ root, team }: TeamBinderProps) {
  return <PanelPuliGieldy poziom="biuro" id={team.orgId} requestConfirm={root.requestConfirm} />
}
