import { OwuIngestor } from '@/terms/console/OwuIngestor'
import type { BinderProps } from '../../root'

export default function TermsLibrary({ root }: BinderProps) {
  return <OwuIngestor requestConfirm={root.requestConfirm} />
}
