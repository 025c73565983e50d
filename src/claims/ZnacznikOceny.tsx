import { ocenyPokrycia } from '@/core/claims/claimWording'
import type { OcenaPokrycia } from '@/core/records/claim'
import { Badge } from '@/ui/Badge'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

const tones: Record<OcenaPokrycia, Tone> = {
  objete: 'success',
  mozliwe: 'warning',
  nieobjete: 'neutral',
  brak_owu: 'outline',
}

/** What a policy and its terms say of the event. */
export function ZnacznikOceny({ ocena }: { ocena: OcenaPokrycia }) {
  const { t } = useText()
  return <Badge tone={tones[ocena]}>{t(ocenyPokrycia[ocena])}</Badge>
}
