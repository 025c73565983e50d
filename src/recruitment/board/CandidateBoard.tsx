/*
 * Shows candidates as cards in stage columns and lets the user filter, search, open and move them.
 * budujTabliceKandydatow sorts them into columns, and useCardDrag turns pointer and key events
 * into a drop, which move writes through zmienEtapKandydata. Nothing is rearranged locally: the
 * card changes column when the candidates prop brings its new stage. The offer, the query and the
 * stage shown on a narrow screen are local state.
 */
import { Users } from 'lucide-react'
import { type ComponentProps, useId, useMemo, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { SessionUser } from '@/core/records/user'
import { etapyRekrutacji, findStage, nazwaEtapu, stageOf } from '@/core/recruitment/stages'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { useIsNarrow } from '@/ui/Area'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Chip } from '@/ui/Chip'
import { EmptyState } from '@/ui/EmptyState'
import { isFocusFree } from '@/ui/keptFocus'
import { pressable } from '@/ui/pressableRow'
import { SearchInput } from '@/ui/SearchInput'
import { Select } from '@/ui/Select'
import { useCardDrag } from '@/ui/useCardDrag'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { zmienEtapKandydata } from '../changeStage'
import { offerLabel } from '../jobOffer'
import { BoardColumn } from './BoardColumn'
import { budujTabliceKandydatow } from './candidateBoard'
import { ClosedStages } from './ClosedStages'
import { KartaKandydataNaTablicy } from './KartaKandydataNaTablicy'

interface Props {
  user: SessionUser
  candidates: readonly Stored<Kandydat>[]
  offers: readonly Stored<OfertaPracy>[]
  onOpen: (candidateId: string) => void
  onGoToOffers: () => void
}

/**
 * Steps along the list of stages. Another key is not found here and counts as a step of 0.
 */
const arrowSteps: Record<string, number | undefined> = { ArrowLeft: -1, ArrowRight: 1 }

/** Not from the search field, whose keys also make a card leave and come back. */
function takeFocus(card: HTMLElement | null): void {
  // Declared outside the component so that its identity stays the same: React calls it when the
  // ref is attached or detached, not on each render. On detaching it receives null, hence the
  // optional call.
  if (isFocusFree()) card?.focus()
}

/** The candidates by stage. A card that is moved stays where it is until the list has heard of it. */
export function TablicaKandydatow({ user, candidates, offers, onOpen, onGoToOffers }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const isNarrow = useIsNarrow()
  const hintId = useId()
  // One moment for the whole board, so the order of the columns and the days on the cards agree.
  const now = useNow().getTime()
  const [offerId, setOfferId] = useState('')
  const [query, setQuery] = useState('')
  // Matters on a narrow screen only, where a single open column is drawn and the chips switch
  // between them.
  const [shownStage, setShownStage] = useState('nowy')
  const [movedId, setMovedId] = useState<string | null>(null)
  const { kolumny, zamknieci } = useMemo(
    () => budujTabliceKandydatow(candidates, { ofertaId: offerId, szukaj: query, teraz: now }),
    [candidates, offerId, query, now],
  )

  async function move(candidate: Stored<Kandydat>, stageId: string) {
    // Set before the write is awaited, because the live list may redraw the card before the
    // promise settles. The id then needs to be known for the new element to take the focus.
    setMovedId(candidate.id)
    try {
      await zmienEtapKandydata(db, user, candidate, stageId)
      const message = `${candidate.imie} ${candidate.nazwisko}: ${nazwaEtapu(findStage(stageId))}`
      setAiToast({ type: 'success', message })
    } catch (error) {
      // The failure ends here with a notice. The drop handler discards the promise, so a rethrown
      // error would go unhandled.
      console.warn('[Kandydat] etap:', error)
      setAiToast({ type: 'error', message: t('nieUdaloSieZmienicEtapuSprobuj') })
    }
  }

  const { drag, onPointerDown, onKeyDown, onBlur } = useCardDrag<Stored<Kandydat>>({
    // Goes through stageOf rather than the raw etap, so a card starts from the column in which it
    // is drawn.
    placeOf: (candidate) => stageOf(candidate).id,
    // Looks up the neighbour in the order of etapyRekrutacji. ArrowLeft on the first stage gives
    // index -1 and ArrowRight on the last goes past the end; both yield undefined, so the order
    // does not wrap around.
    placeBeside: (place, arrow) =>
      etapyRekrutacji[etapyRekrutacji.findIndex(({ id }) => id === place) + (arrowSteps[arrow] ?? 0)]?.id,
    onDrop: (candidate, place) => void move(candidate, place),
  })

  // Stands after all the hooks, whose order must stay the same when the first candidate arrives.
  // It tests the unfiltered list, so a search without hits still shows empty columns.
  if (candidates.length === 0) {
    return (
      <Card>
        <EmptyState
          icon={Users}
          title={t('jeszczeNiktSieNieZglosil')}
          text={t('utworzOferteSkopiujJejLinkI')}
          action={<Button onClick={onGoToOffers}>{t('idzDoOfert')}</Button>}
        />
      </Card>
    )
  }

  // Gathers what turns a plain card into one that can be focused, opened and dragged. The later
  // entries replace those of press with the same name, which is why onKeyDown has to call press
  // itself.
  function gripOf(candidate: Stored<Kandydat>): ComponentProps<'article'> {
    const press = pressable(() => onOpen(candidate.id))
    return {
      ...press,
      // A moved card is drawn anew in its column, and the focus follows it there.
      ref: candidate.id === movedId ? takeFocus : undefined,
      'aria-describedby': hintId,
      className: candidate.id === drag?.card.id ? 'opacity-40' : undefined,
      onPointerDown: (event) => onPointerDown(candidate, event),
      onBlur,
      onKeyDown(event) {
        // Dragging gets only keys pressed on the card itself, not on something inside it. If it
        // uses the key, the browser's default is stopped and press is skipped; otherwise the key
        // goes on to press.
        if (event.target === event.currentTarget && onKeyDown(candidate, event)) event.preventDefault()
        else press.onKeyDown(event)
      },
    }
  }

  // The title kept with the application wins, then that of the offer with the same id. An empty
  // title counts as missing, and the result is empty text when neither has one.
  const offerNameOf = ({ oferta, stronaId }: Kandydat) =>
    oferta?.tytul || offers.find(({ id }) => id === stronaId)?.tytul || ''
  // The empty value means no filter, as budujTabliceKandydatow reads it.
  const allOffers = { value: '', label: t('wszystkieOferty') }
  const offerOptions = offers.map((offer) => ({
    value: offer.id,
    label: offerLabel(offer, t('ofertaBezTytulu'), t('wylaczonaWNawiasie')),
  }))

  // On a narrow screen the chips carry data-drop too, since the columns of the other open stages
  // are not drawn. The floating copy of the card ignores the pointer, so it does not cover the
  // place below it, and it gets no handlers. The last paragraph announces the stage under the held
  // card to screen readers.
  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <Select
          size="md"
          className="w-64 narrow:w-full"
          label={t('oferta')}
          options={[allOffers, ...offerOptions]}
          value={offerId}
          onChange={setOfferId}
        />
        <SearchInput
          className="w-72 narrow:w-full"
          maxLength={60}
          aria-label={t('szukajKandydata')}
          placeholder={t('szukajImieTelefonMiasto')}
          value={query}
          onChange={setQuery}
        />
        <p className="min-w-0 flex-1 basis-64 caption">{t('przeciagnijKarteDoInnejKolumnyZeby')}</p>
      </div>
      {isNarrow && (
        <div className="flex flex-wrap gap-2">
          {kolumny.map(({ stage, karty }) => (
            <Chip
              key={stage.id}
              data-drop={stage.id}
              pressed={stage.id === (drag?.over ?? shownStage)}
              count={karty.length}
              onClick={() => setShownStage(stage.id)}
            >
              {nazwaEtapu(stage)}
            </Chip>
          ))}
        </div>
      )}
      <div className="flex items-start gap-2.5 overflow-x-auto narrow:flex-col narrow:overflow-visible">
        {kolumny
          .filter(({ stage }) => !isNarrow || stage.id === shownStage)
          .map(({ stage, karty }) => (
            <BoardColumn key={stage.id} stage={stage} candidates={karty} isTarget={drag?.over === stage.id}>
              {(candidate) => (
                <KartaKandydataNaTablicy
                  candidate={candidate}
                  now={now}
                  offerName={offerNameOf(candidate)}
                  {...gripOf(candidate)}
                />
              )}
            </BoardColumn>
          ))}
        <ClosedStages columns={zamknieci} over={drag?.over} onOpen={onOpen} />
      </div>
      {drag?.at && (
        <div
          aria-hidden
          className="pointer-events-none fixed z-popover w-52 -translate-1/2 rotate-2"
          style={{ left: drag.at.x, top: drag.at.y }}
        >
          <KartaKandydataNaTablicy candidate={drag.card} now={now} offerName={offerNameOf(drag.card)} />
        </div>
      )}
      <p id={hintId} hidden>
        {t('enterOtwieraKarteSpacjaPodnosiJa')}
      </p>
      <p aria-live="polite" className="sr-only">
        {drag?.over && `${drag.card.imie} ${drag.card.nazwisko}: ${nazwaEtapu(findStage(drag.over))}`}
      </p>
    </div>
  )
}
