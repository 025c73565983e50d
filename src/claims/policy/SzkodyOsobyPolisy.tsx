import { FolderHeart } from 'lucide-react'
import type { Policy } from '@/core/records/policy'
import { withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { useText } from '@/ui/useText'
import { sprawyOsoby, sprawyPolisy } from './policyClaims'
import { type ClaimsOfClient, useSzkodyKlienta } from './useSzkodyKlienta'

interface Props extends ClaimsOfClient {
  polisa: Policy
  polisaIdx: number
  imie: string | undefined
}

/** How many claims an insured person has on the policy. */
export function SzkodyOsobyPolisy({ polisa, polisaIdx, imie, ...client }: Props) {
  const { t } = useText('szkody.portfel')
  const { sprawy } = useSzkodyKlienta(client)
  const count = sprawyOsoby(sprawyPolisy(sprawy ?? [], polisa, polisaIdx), imie).length
  if (count === 0) return null

  return (
    <Badge tone="info" icon={FolderHeart} title={t('osobaTytul')}>
      <span className="sr-only">{withColon(t('osobaTytul'))} </span>
      {count}
    </Badge>
  )
}
