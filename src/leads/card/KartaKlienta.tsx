import { X } from 'lucide-react'
import { useDeferredValue, useState } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import type { GuestPiece } from '@/ui/guestPiece'
import { Spinner } from '@/ui/Spinner'
import { useIsPhone } from '@/ui/useIsPhone'
import { useText } from '@/ui/useText'
import type { CardProps, NoteDraft, StickyDraft } from './cardProps'
import { CardSections } from './CardSections'
import { ClientProfileBox } from './ClientProfileBox'
import { NotePanel } from './NotePanel'
import { StickyNote } from './StickyNote'

interface Props {
  card: CardProps
  /** Sections of other subsystems. */
  guests: readonly GuestPiece[]
  /** The drafts go to their own fields only, so that typing redraws nothing else. */
  note: NoteDraft
  sticky: StickyDraft
}

/** Everything an agent knows of a client and can do about him. */
export function KartaKlienta({ card, guests, note, sticky }: Props) {
  const { t } = useText()
  const { lead, viewer, isLoading, actions } = card

  // On a phone the second column lies below the first. It comes after the first picture, unless that would show it.
  const isRestDue = useDeferredValue(true, !useIsPhone())
  const [isRestInSight, setIsRestInSight] = useState(false)
  const hasRest = isRestDue || isRestInSight
  const showRestInSight = (column: HTMLElement | null) => {
    if (!hasRest && column && column.offsetTop < column.closest('main')!.clientHeight) setIsRestInSight(true)
  }

  return (
    <article
      aria-label={t('leadCard.cardOf', { name: translateMask(lead.name) })}
      aria-busy={isLoading}
      className={classes('relative @2xl/area:**:focus:scroll-mt-28', lead.deleted && 'opacity-75 grayscale')}
    >
      {isLoading && <Spinner className="absolute top-4.5 left-1/2 text-muted wide:left-1/4" />}
      <div className="flex flex-col gap-3 border-b px-4 py-3 empty:hidden narrow:px-3">
        <CardSections place="top" card={card} guests={guests} />
      </div>

      <div className="grid grid-cols-1 wide:grid-cols-3">
        <div className="min-w-0 self-start px-4 pt-1 narrow:px-3.5 wide:sticky wide:top-29 wide:pb-2">
          <div className="border-b pb-3.5">
            <ClientProfileBox {...card} />
            <StickyNote lead={lead} draft={sticky} actions={actions} mayWrite={viewer.mayWrite} />
          </div>
          <CardSections place="left" card={card} guests={guests} />
        </div>
        <div
          ref={showRestInSight}
          className="flex min-w-0 flex-col gap-3 p-4 @max-5xl/area:border-t narrow:p-3 wide:col-span-2 wide:border-l"
        >
          {hasRest && !lead.deleted && <NotePanel card={card} draft={note} />}
          {hasRest && <CardSections place="right" card={card} guests={guests} />}
        </div>
      </div>

      {hasRest && <CardSections place="bottom" card={card} guests={guests} />}
      <div className="flex justify-center border-t p-2">
        <Button variant="ghost" icon={X} onClick={actions.goBack}>
          {t('app.closeCard')}
        </Button>
      </div>
    </article>
  )
}
