/*
 * Decides where a user's board is stored and who may manage it or move its tasks, and merges
 * boards that several people change at once. Merging is three-way: the last known lists, the lists
 * as edited here and the lists now stored are compared by element id and then field by field.
 * `saveBoard` ties this together in one transaction: it reads, merges, writes and returns the
 * merged board along with texts of others that were overwritten.
 */
import type { Path, Stored } from '@/core/database/documents'
import { mergeForm } from '@/core/merging/mergeForm'
import { mergeLines } from '@/core/merging/mergeLines'
import { dataPath, devBoardsCollection, ownersBoardPath, soloBoardId } from '@/core/database/paths'
import { adminRoles, isRealOfficeId, isSuperAdminEmail } from '@/core/people/roles'
import type { DevBoardDocument, DevBoardEpic, DevBoardNote, DevBoardTask } from '@/core/records/devBoard'
import { translate } from '@/core/texts/text'
import { type Database, runTransaction } from '@/platform/database'

export interface BoardUser {
  uid: string
  email: string
  name?: string | null
  role?: string | null
  orgId?: string | null
}

export type BoardLists = Pick<DevBoardDocument, 'epics' | 'tasks' | 'staticNotes'>

/** The lists as the server had them, and the number of that version. */
export interface KnownBoard extends BoardLists {
  /**
   * 0 as long as nothing is stored.
   */
  lastChange: number
}

const inOffice = ({ orgId }: BoardUser) => !!orgId && isRealOfficeId(orgId)

export function isBoardManager({ email, role }: BoardUser): boolean {
  return isSuperAdminEmail(email) || adminRoles.includes(role ?? '')
}

/**
 * A task without an assignee is free for anyone on the board; an assigned one can be moved only by
 * that person or a manager.
 */
export function canMoveTask(user: BoardUser, { assignedToUid }: Pick<DevBoardTask, 'assignedToUid'>): boolean {
  return isBoardManager(user) || !assignedToUid || assignedToUid === user.uid
}

/** An office has one board, and whoever works alone his own. */
export function boardPathOf(user: BoardUser): Path {
  // Checked before the office, so a super administrator gets this board whatever `orgId` says.
  if (isSuperAdminEmail(user.email)) return ownersBoardPath()
  return dataPath(devBoardsCollection, inOffice(user) ? user.orgId! : soloBoardId(user.uid))
}

/**
 * Fixed once when the module loads, so repeated calls of `sampleBoard` give notes with equal
 * times.
 */
const appStart = Date.now()

function sampleBoard(): BoardLists {
  const note = {
    status: 'idea',
    priority: 'medium',
    assignee: '',
    tags: [],
    createdAt: appStart,
    createdBy: '',
  } as const
  const task = { epicId: 1, assignedToUid: null, assignedToName: null }
  return {
    epics: [
      { id: 1, title: 'Poranny Briefing AI', desc: 'Automatyczne podsumowanie dnia dla agentów.' },
      { id: 2, title: 'Moduł Lead Scoring', desc: 'Algorytm oceny potencjału klienta 1-10.' },
    ],
    tasks: [
      { ...task, id: 101, status: 'not_started', content: 'Prompt dla Llama 3.3', owner: 'Marek', color: 'yellow' },
      { ...task, id: 102, status: 'in_progress', content: 'UI Modalu', owner: 'Ania', color: 'blue' },
    ],
    staticNotes: [
      {
        ...note,
        id: 'n1',
        type: 'text',
        title: 'Notatka Operacyjna I',
        content: 'Ustalenia ogólne...',
        items: [],
        tags: [],
      },
      {
        ...note,
        id: 'n2',
        type: 'list',
        title: 'Notatka Operacyjna II',
        content: '',
        items: [{ id: 'i1', text: translate('sek.DevBoard.zadanieStartowe'), done: false }],
        tags: [],
      },
    ],
  }
}

/** What a stored board holds. Before there is one, super administrators begin with a sample. */
export function knownBoard(record: Partial<DevBoardDocument> | null, user: BoardUser): KnownBoard {
  // `saveBoard` comes through here as well, so the first save of a super administrator merges with
  // the same sample that was shown.
  if (!record) {
    const start = isSuperAdminEmail(user.email) ? sampleBoard() : { epics: [], tasks: [], staticNotes: [] }
    return { ...start, lastChange: 0 }
  }
  // Fills in lists that an older or partial record lacks. The defaults apply to undefined, not to
  // null.
  const { epics = [], tasks = [], staticNotes = [], lastChange = 0 } = record
  return { epics, tasks, staticNotes, lastChange }
}

type Element = { id: string | number }

/**
 * Compares by content, since the versions are separate objects. The order of keys counts: `{a, b}`
 * and `{b, a}` are taken as different.
 */
const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b)

/** Their list with what was changed here since `before`: elements are told apart by id, and merged field by field. */
export function mergeById<T extends Element>(before: readonly T[], mine: readonly T[], theirs: readonly T[]): T[] {
  const byId = (list: readonly T[]) => new Map(list.map((element) => [element.id, element]))
  const [old, own, other] = [byId(before), byId(mine), byId(theirs)]
  // An element of theirs that was known before but is absent here was deleted here, so it is
  // dropped. One that was not known before is new from the others and stays.
  const kept = theirs
    .filter(({ id }) => own.has(id) || !old.has(id))
    .map((element) => {
      // Without an own version the element is new from the others and is taken as it is.
      const changed = own.get(element.id)
      return changed ? mergeFields(old.get(element.id), changed, element) : element
    })
  // Adds only what is new here. An element that was known before but is missing from theirs was
  // deleted by others and does not come back, even if it was edited here.
  return [...kept, ...mine.filter(({ id }) => !old.has(id) && !other.has(id))]
}

/**
 * Starts from their element and puts over it only the fields changed here. `before` is undefined
 * when both sides hold an id that the known version lacked, so each defined field then counts as
 * changed. A field absent from `mine` keeps their value.
 */
function mergeFields<T extends Element>(before: T | undefined, mine: T, theirs: T): T {
  const merged = { ...theirs }
  for (const name of Object.keys(mine) as (keyof T)[]) {
    // Not touched here, so theirs stands: with "A" before and here, and "A2" there, the title
    // becomes "A2".
    if (isSame(before?.[name], mine[name])) continue
    const versions = [before?.[name], mine[name], theirs[name]] as const
    // Points merge by their own ids, so ticking one here does not undo another that was added
    // there.
    if (name === 'items' && Array.isArray(theirs[name])) {
      merged[name] = mergeById(...(versions.map(elements) as [Element[], Element[], Element[]])) as T[keyof T]
    } else if (name === 'content') merged[name] = mergeContent(...(versions.map(words) as Words)) as T[keyof T]
    else merged[name] = mine[name]
  }
  return merged
}

type Words = [before: string, mine: string, theirs: string]

/** Several people take notes in one card: the lines of all stay. */
function mergeContent(...[before, mine, theirs]: Words): string {
  // Mine is enough when the others changed nothing or when it already contains their text, as when
  // an earlier save from here comes back: "OWU\nmine" lies within "OWU\nmine, longer". Only
  // otherwise are the lines merged.
  return theirs === before || mine.includes(theirs) ? mine : mergeLines(before, mine, theirs)
}

/**
 * A missing version counts as empty text, so `mergeContent` can rely on strings.
 */
const words = (value: unknown) => (typeof value === 'string' ? value : '')

const elements = (value: unknown) => (value ?? []) as Element[]

export function mergeBoards(before: BoardLists, mine: BoardLists, theirs: BoardLists): BoardLists {
  return {
    epics: mergeById<DevBoardEpic>(before.epics, mine.epics, theirs.epics),
    tasks: mergeById<DevBoardTask>(before.tasks, mine.tasks, theirs.tasks),
    staticNotes: mergeById<DevBoardNote>(before.staticNotes, mine.staticNotes, theirs.staticNotes),
  }
}

/**
 * Fields where one text replaces the other. `content` is not among them because `mergeFields`
 * merges it.
 */
const typedFields = /\/(?:title|desc|text)$/

/** What others have written in the same places meanwhile, and `mergeBoards` replaces by this board's text. */
export function replacedTexts(before: BoardLists, mine: BoardLists, theirs: BoardLists): string[] {
  const replaced: string[] = []
  // Used only to walk the conflicts: the merged form is discarded, and the callback collects texts
  // on the way.
  mergeForm({ opened: listsOf(before), edited: listsOf(mine) }, listsOf(theirs), (texts, place) => {
    // Blank text is no loss, nor is text that mine contains: "A" is kept within "A2", while "B"
    // would be reported.
    const isLost = typedFields.test(place) && texts.theirs.trim() && !texts.mine.includes(texts.theirs)
    if (isLost) replaced.push(texts.theirs)
    return texts.mine
  })
  return replaced
}

/**
 * Strips other fields, such as `lastChange` of a `KnownBoard`, so that they take no part in the
 * comparison.
 */
export const listsOf = ({ epics, tasks, staticNotes }: BoardLists): BoardLists => ({ epics, tasks, staticNotes })

/** Adds what was changed since `known` to whatever the others have stored meanwhile. Gives the board as it is then. */
export async function saveBoard(
  db: Database,
  user: BoardUser,
  known: KnownBoard,
  mine: BoardLists,
): Promise<KnownBoard & { replaced: string[] }> {
  const path = boardPathOf(user)
  return runTransaction(db, async (tx) => {
    // Read inside the transaction, so the merge starts from what is stored at the time of writing
    // and not from `known`.
    const stored = await tx.find<DevBoardDocument>(path)
    // For a missing board this gives `lastChange` 0. With 1000 stored and a clock at 900, the new
    // number is 1001.
    const theirs = knownBoard(stored, user)
    const lists = mergeBoards(known, mine, theirs)
    // It also numbers the versions, so it grows even where a clock is slow.
    const lastChange = Math.max(Date.now(), theirs.lastChange + 1)
    const change = { ...lists, lastChange, lastUpdateBy: user.email || 'System', lastUpdateByUid: user.uid || null }
    if (stored) tx.update(path, change)
    else tx.create(path, change satisfies Omit<Stored<DevBoardDocument>, 'id'>)
    // The merged lists and their number can serve as `known` for the next save. `replaced` lets
    // the caller show what this save has overwritten.
    return { ...lists, lastChange, replaced: replacedTexts(known, mine, theirs) }
  })
}
