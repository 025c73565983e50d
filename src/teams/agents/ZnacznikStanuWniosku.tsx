import { Check, Clock, X } from 'lucide-react'
import type { WniosekAgenta } from '@/core/records/agentRequest'
import { Badge } from '@/ui/Badge'
import { useText } from '@/ui/useText'

const signs = {
  oczekuje: { tone: 'warning', icon: Clock, labelKey: 'agenciStruktury.stanOczekuje' },
  zatwierdzony: { tone: 'success', icon: Check, labelKey: 'agenciStruktury.stanZatwierdzony' },
  odrzucony: { tone: 'danger', icon: X, labelKey: 'agenciStruktury.stanOdrzucony' },
} as const

export function ZnacznikStanuWniosku({ stan }: Pick<WniosekAgenta, 'stan'>) {
  const { t } = useText()
  const { tone, icon, labelKey } = signs[stan] ?? signs.oczekuje
  return (
    <Badge tone={tone} icon={icon}>
      {t(labelKey)}
    </Badge>
  )
}
