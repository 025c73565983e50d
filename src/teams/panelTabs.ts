import type { Dispatch, SetStateAction } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Kandydat } from '@/core/records/recruitment'
import type { ZakladkaKarty } from './panel/panelTables'

/** What the panel of an office hands to the tabs that other subsystems bring. */
export interface TeamPanel {
  orgId: string
  /** Opens the person's card among the agents. */
  openAgent: (uid: string, tab?: ZakladkaKarty) => void
  /** The office's candidates, as they change. */
  candidates: readonly Stored<Kandydat>[]
  candidatesFailed: boolean
  /** The one whose card is open. The panel's own lists open one too. */
  openCandidate: string | null
  setOpenCandidate: Dispatch<SetStateAction<string | null>>
}
