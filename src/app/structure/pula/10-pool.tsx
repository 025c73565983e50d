import { PanelPuliGieldy } from '@/exchange/pool/PanelPuliGieldy'
import type { StructureBinderProps } from '../../root'

export default function StructurePool({ root, strukturaId }: StructureBinderProps) {
  return <PanelPuliGieldy poziom="struktura" id={strukturaId} requestConfirm={root.requestConfirm} />
}
