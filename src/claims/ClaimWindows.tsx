import type { Lead } from '@/core/records/lead'
import { useIsOnline } from '@/ui/useIsOnline'
import { OknoSprawySzkody } from './case/OknoSprawySzkody'
import { odswiezSprawyLeada } from './caseCache'
import type { Sprawa } from './caseServices'
import type { ClaimsContext } from './claimsContext'
import type { ClaimsViewer } from './claimsViewer'
import type { AskedPolicy } from './wizard/claimDraft'
import { KreatorSzkody } from './wizard/KreatorSzkody'

/** The claim whose window is open, or the wizard for a new one. */
export type ShownWindow = Sprawa | 'wizard' | null

interface Props extends AskedPolicy {
  ctx: ClaimsContext
  user: ClaimsViewer['user']
  lead: Lead
  wlasciciel: boolean
  shown: ShownWindow
  setShown: (shown: ShownWindow) => void
}

/** What opens from a list of a client's claims. Every list that shows them follows its changes. */
export function ClaimWindows({ ctx, user, lead, wlasciciel, shown, setShown, ...asked }: Props) {
  const isOnline = useIsOnline()
  if (!shown) return null
  if (shown === 'wizard') {
    return (
      <KreatorSzkody
        {...asked}
        {...{ ctx, user, lead }}
        onZapisano={(claim) => {
          void odswiezSprawyLeada(lead.id, claim)
          // Without a connection its window could only say that nothing can be read or saved.
          setShown(isOnline ? claim : null)
        }}
        onClose={() => setShown(null)}
      />
    )
  }
  return (
    <OknoSprawySzkody
      key={shown.id}
      id={shown.id}
      wstepna={shown}
      {...{ ctx, lead, wlasciciel }}
      onZmiana={() => void odswiezSprawyLeada(lead.id)}
      onClose={() => setShown(null)}
    />
  )
}
