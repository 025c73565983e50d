import type { Nastroj } from '@/core/records/team'
import { Badge } from '@/ui/Badge'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { etykietaNastroju } from '../week/moods'

const tones: Record<Nastroj, Tone> = { 1: 'danger', 2: 'warning', 3: 'neutral', 4: 'success', 5: 'success' }

export function MoodBadge({ nastroj }: { nastroj: Nastroj | null | undefined }) {
  const { t } = useText()
  const label = etykietaNastroju(nastroj, t)
  return nastroj && label ? <Badge tone={tones[nastroj]}>{label}</Badge> : null
}
