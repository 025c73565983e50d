import { createContext, use, useEffect } from 'react'

/** One entry for each place that holds typed text. */
const heldByPage = new Set<symbol>()
const heldByScreen = new Set<symbol>()

/** When a link was last pressed that another program opens: a call, a message. The page stays, but the event comes. */
let leftAloneAt = -Infinity
const eventFollowsMs = 1000

function noteProgramLink({ target, timeStamp }: MouseEvent) {
  const link = target instanceof Element && target.closest('a')
  if (link && !/^(?:https?|blob|data)?:$/.test(link.protocol)) leftAloneAt = timeStamp
}

function askFirst(event: BeforeUnloadEvent) {
  if (event.timeStamp - leftAloneAt > eventFollowsMs) event.preventDefault()
}

function hold(place: string, ...sets: Set<symbol>[]): () => void {
  const entry = Symbol(place)
  for (const set of sets) set.add(entry)
  addEventListener('beforeunload', askFirst)
  addEventListener('click', noteProgramLink, true)
  return () => {
    for (const set of sets) set.delete(entry)
    if (heldByPage.size > 0) return
    removeEventListener('beforeunload', askFirst)
    removeEventListener('click', noteProgramLink, true)
  }
}

/** The browser asks before it closes or reloads the page, until the returned function is called. */
export const holdPage = () => hold('page', heldByPage)

export function useLeaveQuestion(isUnsaved: boolean): void {
  useEffect(() => (isUnsaved ? holdPage() : undefined), [isUnsaved])
}

/** Tells a tab or a window of each form in it that begins to hold typed text (1), and that no longer does (-1). */
export const DraftCounter = createContext<(change: number) => void>(() => {})

/** For a screen with a form of its own: the menu, its tabs, Back and the browser ask before what was typed is lost. */
export function useUnsavedDraft(isUnsaved: boolean): void {
  const count = use(DraftCounter)
  useEffect(() => {
    if (!isUnsaved) return
    const release = hold('screen', heldByPage, heldByScreen)
    count(1)
    return () => {
      release()
      count(-1)
    }
  }, [isUnsaved, count])
}

export function hasUnsavedDraft(): boolean {
  return heldByScreen.size > 0
}

/** Text is typed anywhere, in a window too. For what the browser asks no question before. */
export function holdsUnsavedText(): boolean {
  return heldByPage.size > 0
}

/** For a reload that nobody may refuse. */
export function leaveUnasked(): void {
  removeEventListener('beforeunload', askFirst)
}
