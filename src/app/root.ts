import type { CardProps } from '@/leads/card/cardProps'
import type { StructureOffice } from '@/core/records/organization'
import type { TeamPanel } from '@/teams/panelTabs'
import { useDerived } from './derived/useDerived'
import { useLabels } from './listeners/useLabels'
import { useLiveRecords } from './listeners/useLiveRecords'
import { useConfirm } from './navigation/useConfirm'
import { useNavigation } from './navigation/useNavigation'
import type { Session } from './session/useSession'
import { joined } from './state/joined'
import { useRootState } from './state/useRootState'

/** Every value that more than one screen needs. Binders take from it what their screens declare: docs/frame.md. */
export type Root = ReturnType<typeof useRoot>

export interface BinderProps {
  root: Root
}

/** What a section of the client's card gets. */
export interface CardBinderProps extends BinderProps {
  card: CardProps
}

/** What a tab of the structure director's panels gets. */
export interface StructureBinderProps extends BinderProps {
  strukturaId: string
  /** All offices of the structure, or the one that he looks into. */
  biura: readonly StructureOffice[]
}

/** What a tab of the manager's panel gets. */
export interface TeamBinderProps extends BinderProps {
  team: TeamPanel
}

export function useRoot(session: Session) {
  const state = useRootState(session.user)
  const records = useLiveRecords(session, state)
  const derived = useDerived(session, state, records)
  const values = joined(session, state, records, derived)

  return joined(values, useLabels(values), useConfirm(), useNavigation(values))
}
