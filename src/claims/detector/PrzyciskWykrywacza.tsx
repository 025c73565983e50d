import { ChevronRight, HeartPulse } from 'lucide-react'
import { polisyKlienta } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { type Asker, useClaimsAssistance } from '@/terms/useClaimsAssistance'
import { useText } from '@/ui/useText'

interface Props extends Asker {
  lead: Lead
  onOpen: (lead: Lead) => void
}

/** On the card of a client with a policy: the way to the benefit detector. */
export function PrzyciskWykrywacza({ lead, onOpen, ...asker }: Props) {
  const { t } = useText('szkody.wykrywacz')
  const hasAccess = useClaimsAssistance(asker)
  if (!hasAccess || polisyKlienta(lead).length === 0) return null
  return (
    <button
      type="button"
      onClick={() => onOpen(lead)}
      className="flex w-full items-center gap-2 border-b py-2.5 text-left hover:text-accent-text"
    >
      <HeartPulse className="text-muted" />
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{t('przycisk')}</span>
        <span className="caption block">{t('przyciskOpis')}</span>
      </span>
      <ChevronRight className="text-muted" />
    </button>
  )
}
