/*
 * Lists the closed stages beside the board, each as a folded row with its count. Every stage is
 * also a place to drop a card, folded or not, because data-drop sits on the box around both the
 * button and the list. The parent supplies the columns and the stage being hovered; only the
 * unfolded one is remembered here.
 */
import { ChevronDown } from 'lucide-react'
import { useState } from 'react'
import { nazwaEtapu } from '@/core/recruitment/stages'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { InPortions } from '@/ui/InPortions'
import { useText } from '@/ui/useText'
import type { StageColumn } from './candidateBoard'

interface Props {
  columns: readonly StageColumn[]
  /** The stage that a card is held over. */
  over?: string | null
  /**
   * The rows inside a stage have no drag handlers, so a closed candidate can be opened from here
   * but not dragged back.
   */
  onOpen: (candidateId: string) => void
}

/** Those who are no longer on the board, folded away. */
export function ClosedStages({ columns, over, onOpen }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  // Holds a single id, so unfolding one stage folds the previous one, and pressing the same stage
  // again returns to null.
  const [unfolded, setUnfolded] = useState<string | null>(null)

  // The names are rendered only while their stage is unfolded, whereas the count in the button is
  // there at any time. An unfolded stage without candidates says so instead of showing an empty
  // list.
  return (
    <section className="w-46 flex-none narrow:w-full">
      <h3 className="flex h-12 items-center px-1 text-sm font-semibold text-muted">{t('zamknieci')}</h3>
      <div className="flex flex-col gap-2">
        {columns.map(({ stage, karty }) => (
          <div
            key={stage.id}
            data-drop={stage.id}
            className={classes(
              'rounded-lg border border-dashed p-1 transition-colors',
              over === stage.id && 'bg-accent-soft ring-2 ring-accent',
            )}
          >
            <button
              type="button"
              aria-expanded={unfolded === stage.id}
              onClick={() => setUnfolded(unfolded === stage.id ? null : stage.id)}
              className="popup-row w-full"
            >
              <span className="flex-1 text-left">{nazwaEtapu(stage)}</span>
              <Count value={karty.length} />
              <ChevronDown size={14} className={classes('transition', unfolded === stage.id && 'rotate-180')} />
            </button>
            {unfolded === stage.id && (
              <ul className="flex flex-col">
                {karty.length === 0 && <li className="px-2 py-1 caption">{t('nikogo')}</li>}
                <InPortions items={karty}>
                  {({ id, imie, nazwisko }) => (
                    <li key={id}>
                      <button type="button" className="popup-row w-full text-left" onClick={() => onOpen(id)}>
                        {`${imie} ${nazwisko}`}
                      </button>
                    </li>
                  )}
                </InPortions>
              </ul>
            )}
          </div>
        ))}
        <p className="px-1 caption">{t('przeciagnijTutajZebyZamknacRekrutacjeKan')}</p>
      </div>
    </section>
  )
}
