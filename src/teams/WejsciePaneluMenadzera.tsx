import type { StructureOffice } from '@/core/records/organization'
import type { GuestPiece } from '@/ui/guestPiece'
import { PanelDyrektora } from './organisation/PanelDyrektora'
import type { ZespolProps } from './panel/panelProps'
import { ZespolView } from './ZespolView'

interface Props extends ZespolProps {
  /** Tabs of other subsystems for a director who looks into these offices. */
  guestsOfOffices: (biura: readonly StructureOffice[]) => GuestPiece[]
}

/** A manager gets the panel of his office; a structure's director that of all offices, with his own among them. */
export function WejsciePaneluMenadzera({ guestsOfOffices, ...panel }: Props) {
  return panel.user.strukturaId ? (
    <PanelDyrektora PanelBiura={ZespolView} panelProps={panel} guestsOfOffices={guestsOfOffices} />
  ) : (
    <ZespolView {...panel} />
  )
}
