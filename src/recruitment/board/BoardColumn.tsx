/*
 * Draws one stage of the board as a section with a heading, a count and a list of cards. It holds
 * no state: the caller decides which candidates belong here, whether the column is lit as a
 * target, and how each card looks.
 */
import type { ReactNode } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Kandydat } from '@/core/records/recruitment'
import { type Etap, nazwaEtapu } from '@/core/recruitment/stages'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { Dot } from '@/ui/Dot'
import { InPortions } from '@/ui/InPortions'

interface Props {
  stage: Etap
  candidates: readonly Stored<Kandydat>[]
  /** A card is held over it. */
  isTarget: boolean
  /**
   * Returns the inside of a list item; the column adds the item itself and its key.
   */
  children: (candidate: Stored<Kandydat>) => ReactNode
}

export function BoardColumn({ stage, candidates, isTarget, children }: Props) {
  // data-drop carries the stage id that marks this section as a place for a card.
  return (
    <section
      data-drop={stage.id}
      aria-label={nazwaEtapu(stage)}
      className={classes(
        'min-h-40 w-full min-w-42 flex-1 rounded-lg p-2 transition-colors',
        isTarget ? 'bg-accent-soft ring-2 ring-accent ring-inset' : 'bg-fill',
      )}
    >
      <header className="flex h-8 items-center gap-2 px-1">
        <Dot tone={stage.tone} />
        <h3 className="truncate text-sm font-semibold">{nazwaEtapu(stage)}</h3>
        <Count value={candidates.length} />
      </header>
      <ul className="flex flex-col gap-2">
        <InPortions items={candidates}>{(candidate) => <li key={candidate.id}>{children(candidate)}</li>}</InPortions>
      </ul>
    </section>
  )
}
