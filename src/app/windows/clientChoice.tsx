import { WyborKlientaGlosem } from '@/voice/commands/WyborKlientaGlosem'
import { answerClientChoice } from '../handlers/voiceHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function ClientChoice({ root }: BinderProps) {
  const { wyborKlienta, leads, maskLead } = root
  const actions = useActions(root, { answerClientChoice })
  if (!wyborKlienta) return null

  return (
    <WyborKlientaGlosem
      key={wyborKlienta.id}
      zapytanie={wyborKlienta}
      leads={leads.map(maskLead)}
      onWybor={actions.answerClientChoice}
    />
  )
}
