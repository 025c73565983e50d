import { useEffect, useRef, useState } from 'react'
import type { DevBoardDocument } from '@/core/records/devBoard'
import { translate } from '@/core/texts/text'
import { db } from '@/platform/database'
import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'
import { useIsOnline } from '@/ui/useIsOnline'
import { useDocument } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'
import { useLeaveQuestion, useUnsavedDraft } from '@/ui/unsavedDraft'
import {
  type BoardLists,
  boardPathOf,
  type BoardUser,
  type KnownBoard,
  knownBoard,
  listsOf,
  mergeBoards,
  replacedTexts,
  saveBoard,
} from './boardDocument'
import { markBoardChange } from './changeMarks'

const typingPauseMs = 900

interface Draft {
  known: KnownBoard
  /** With what was changed here. */
  lists: BoardLists
  /** Changed by a press, and not by typing that may go on. */
  isSettled: boolean
  /** What others wrote in the same places, and this draft replaces. */
  replaced?: readonly string[]
}

export interface Board extends BoardLists {
  /** An action: it is saved at once. */
  act: (changes: (lists: BoardLists) => Partial<BoardLists>) => void
  /** Typing: it is saved after a pause, or by `settle` when the field is left. */
  type: (changes: (lists: BoardLists) => Partial<BoardLists>) => void
  settle: () => void
}

/** The board of one person's team. Draw it with the board's path as its key: another board starts anew. */
export function useBoard(user: BoardUser): { board: Board | null; error: unknown } {
  const { record, loading, error } = useDocument<DevBoardDocument>(boardPathOf(user))
  const [draft, setDraft] = useState<Draft | null>(null)
  /** The lists on their way to the server. */
  const [saving, setSaving] = useState<BoardLists | null>(null)
  const lastSave = useRef<Promise<BoardLists | null>>(null)
  const [refused, setRefused] = useState<BoardLists | null>(null)
  const isOnline = useIsOnline()

  // While a save runs its answer is awaited: the delivery that holds it could look like somebody else's change.
  const isNews = !loading && !error && !saving && (!draft || (record?.lastChange ?? 0) > draft.known.lastChange)
  if (isNews) {
    const known = knownBoard(record, user)
    setDraft({
      known,
      lists: draft ? mergeBoards(draft.known, draft.lists, known) : listsOf(known),
      isSettled: draft?.isSettled ?? true,
      replaced: draft ? replacedTexts(draft.known, draft.lists, known) : [],
    })
  }

  // The connection may be what it failed for.
  if (!isOnline && refused) setRefused(null)

  const isChanged = !!draft && JSON.stringify(listsOf(draft.lists)) !== JSON.stringify(listsOf(draft.known))
  const newest = useNewest({ draft, isChanged, saving, user })
  useLeaveQuestion(isChanged)
  useUnsavedDraft(isChanged && (refused !== null || !isOnline))

  useEffect(() => {
    // What was refused is tried again with the next change, or when the connection is back.
    if (!draft || !isChanged || saving || !isOnline || refused === draft.lists) return
    const saveNow = () => void (lastSave.current = save(draft))
    const timer = setTimeout(saveNow, draft.isSettled ? 0 : typingPauseMs)
    return () => clearTimeout(timer)

    async function save({ known, lists }: Draft) {
      setSaving(lists)
      try {
        const { replaced, ...saved } = await saveBoard(db, newest.current.user, known, lists)
        setDraft(
          (old) =>
            old && {
              ...old,
              known: saved,
              lists: mergeBoards(lists, old.lists, saved),
              replaced: [...replaced, ...replacedTexts(lists, old.lists, saved)],
            },
        )
        setRefused(null)
        return lists
      } catch (failure) {
        reportFailure('[Tablica]', failure)
        setRefused(lists)
        return null
      } finally {
        setSaving(null)
      }
    }
  }, [draft, isChanged, saving, isOnline, refused, newest])

  useEffect(
    () => () => {
      const last = newest.current
      const { draft: left } = last
      if (!left || !last.isChanged || last.saving === left.lists) return
      // Behind a save that still runs, so that the newer text wins.
      Promise.resolve(lastSave.current)
        .then((saved) => saveBoard(db, last.user, { ...left.known, ...(last.saving && saved) }, left.lists))
        .then(({ replaced, ...known }) => {
          tellOfReplaced(replaced)
          // The board may only wait hidden, and would save over what others write meanwhile.
          setDraft((old) => old && { ...old, known, lists: mergeBoards(left.lists, old.lists, known) })
        })
        .catch((failure: unknown) => reportFailure('[Tablica]', failure))
    },
    [newest],
  )

  const replaced = draft?.replaced
  const told = useRef(replaced)
  useEffect(() => {
    // Not again when the board was only hidden.
    if (replaced && replaced !== told.current) tellOfReplaced(replaced)
    told.current = replaced
  }, [replaced])

  function change(changes: (lists: BoardLists) => Partial<BoardLists>, isSettled: boolean) {
    setDraft((old) => old && { ...old, isSettled, lists: { ...old.lists, ...changes(old.lists) } })
  }

  return {
    error,
    board: draft && {
      ...draft.lists,
      act(changes) {
        markBoardChange()
        change(changes, true)
      },
      type: (changes) => change(changes, false),
      settle: () => change(() => ({}), true),
    },
  }
}

function tellOfReplaced(texts: readonly string[]): void {
  if (texts.length === 0) return
  const message = translate('sek.DevBoard.ktosPisalToSamo', { theirs: texts.join('\n\n') })
  setAiToast({ type: 'warning', message, stays: true })
}
