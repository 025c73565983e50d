import type { Lead } from '@/core/records/lead'
import { OknoSprawySzkody } from './case/OknoSprawySzkody'
import { odswiezSprawyLeada } from './caseCache'
import type { Sprawa } from './caseServices'
import type { ClaimsContext } from './claimsContext'

/** The claim whose window is open. */
export type ShownWindow = Sprawa | null

interface Props {
  ctx: ClaimsContext
  lead: Lead
  wlasciciel: boolean
  shown: ShownWindow
  setShown: (shown: ShownWindow) => void
}

/** What opens from a list of a client's claims. Every list that shows them follows its changes. */
export function ClaimWindows({ ctx, lead, wlasciciel, shown, setShown }: Props) {
  if (!shown) return null
  return (
    <OknoSprawySzkody
      key={shown.id}
      id={shown.id}
      wstepna={shown}
      {...{ ctx, lead, wlasciciel }}
      onZmiana={() => odswiezSprawyLeada(lead.id)}
      onClose={() => setShown(null)}
    />
  )
}
