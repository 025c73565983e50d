/*
 * Plans a request on the sheets of a draft. The request's own writes are applied first, then the
 * rules judge the outcome and may replace it, and then followers are told of the changes, round by
 * round, until they cause no more. The map `untold` links these steps: applying a write enters the
 * sheet with its former state, and each round takes the whole map and leaves an empty one for what
 * its followers write. An error on the way becomes the plan's refusal, except for a failure of the
 * database, which goes to the caller.
 */
import { DatabaseError, removeField, type Data, type Path } from '@/core/database/documents'
import { ownField, sameValue } from '@/core/database/storedValues'
import { standsAs } from '@/core/time/term'
import { applyWrite, collectWrites, type Write } from '@/core/database/writes'
import { WriteSeries } from '@/core/database/WriteSeries'
import type { DocumentChange, Follower, Reader, Rights, WriteContext } from '../contract'
import { letOthersIn } from '../letOthersIn'
import type { Reads } from '../reading/Reads'
import { SqlFailure } from '../storage/sql'
import { takeTurns } from '../takeTurns'
import { transactionOver } from '../transactionOver'
import { Draft, type Moment, type Sheet, type Source } from './Draft'
import type { Plan, WriteRequest } from './Plan'

/** Followers that keep answering each other are a fault, not work to be finished. */
const mostFollowerRounds = 10

export interface Planning {
  reads: Reads
  followersOf(collection: Path): readonly Follower[]
}

/** Works out what a request does: its own writes, the rules' verdict, and what the followers add. Stores nothing. */
export async function planWrite(request: WriteRequest, source: Source, planning: Planning): Promise<Plan> {
  const draft = new Draft(source, planning.reads.layouts)
  // Only a request that has both an id and rights gets an answer to be kept.
  const answer = (code: string | null) =>
    request.id && request.rights ? { uid: request.rights.uid, id: request.id, code } : undefined
  try {
    await new Planner(request, draft, planning).run()
    // Collecting the steps belongs inside the `try`: it throws for a document that is too large,
    // and that is a refusal like the others.
    return { steps: draft.steps(), answer: answer(null) }
  } catch (refusal) {
    // A failing database says nothing about the request itself, and a stored refusal would be
    // final.
    if (refusal instanceof SqlFailure) throw refusal
    return { steps: draft.readSteps(), refusal, answer: answer(refusalCode(refusal)) }
  }
}

/** A fault in a rule or a follower is final too: tried again and again, it would block the browser's queue for good. */
export function refusalCode(refusal: unknown) {
  return refusal instanceof DatabaseError ? refusal.code : 'failed-precondition'
}

class Planner {
  /**
   * One moment for the whole request, so that its writes, rules and followers agree on the time.
   */
  private readonly now = Date.now()
  /** Written since the followers were last told, each with the state they know. */
  private untold = new Map<Sheet, Data | null>()

  constructor(
    private readonly request: WriteRequest,
    private readonly draft: Draft,
    private readonly planning: Planning,
  ) {}

  async run(): Promise<void> {
    const { rights, writes, read = [], id, renewal, refusal } = this.request
    if (refusal) throw refusal
    // Decided from the paths alone, before any document is loaded.
    if (rights && !writes.every(({ path }) => rights.mayWriteIn(path.slice(0, -1)))) {
      throw new DatabaseError('permission-denied')
    }
    const paths = [...writes.map((write) => write.path), ...read.map(([path]) => path)]
    // The draft returns one sheet for a path however often it is named, so the set counts no
    // document twice in the sum below.
    const sheets = new Set(await Promise.all(paths.map((path) => this.draft.sheet(path))))
    const bytes = [...sheets].reduce((sum, { stored }) => sum + (stored?.data.length ?? 0), this.request.bytes ?? 0)
    const pause = () => rights && letOthersIn(bytes)
    await pause()

    for (const [path, version] of read) {
      const sheet = await this.draft.sheet(path)
      // Comes before the comparison, because an abort would already tell something about the
      // document.
      await this.checkMayKnowOf(sheet)
      // A missing document has version 0, so a caller who saw nothing there passes only while
      // there is still nothing.
      if ((sheet.stored?.version ?? 0) !== version) throw new DatabaseError('aborted')
    }
    const series = new WriteSeries()
    for (const write of writes) await this.applyOwn(write, id, series)
    await pause()
    if (rights) await this.checkRights(rights)
    // After the rights: nobody else learns from it what a document holds.
    for (const write of writes) if (write.kind === 'delete' && write.over) await this.checkDeletesWhatWasSeen(write)
    await pause()
    if (renewal) await this.renewCopies(renewal)

    for (let round = 0; this.untold.size > 0; round++) {
      // Rounds 0 to 9 may run. If something is still untold after these ten, the request is
      // refused.
      if (round === mostFollowerRounds) throw new Error('Followers keep writing to each other')
      await this.tellFollowers()
    }
    await pause()
  }

  private async applyOwn(write: Write, mark: string | undefined, series: WriteSeries): Promise<void> {
    const sheet = await this.draft.sheet(write.path)
    // A document made by an earlier write of the same request counts as being there, too.
    if (this.request.restores && sheet.after) return
    const dependsOnExistence = sheet.after
      ? write.kind === 'create'
      : write.kind === 'update' || write.kind === 'delete'
    // Creating what exists, or updating or deleting what is missing, would show by its outcome
    // whether the document is there.
    if (dependsOnExistence) await this.checkMayKnowOf(sheet)
    sheet.mark = mark
    this.apply(sheet, write, series)
  }

  private async checkDeletesWhatWasSeen({ path, over }: Write & { kind: 'delete' }): Promise<void> {
    const { before } = await this.draft.sheet(path)
    // Compares with the stored state, not with what the request's earlier writes made of it. If
    // nothing is stored, the deletion passes.
    if (before && !standsAs(before, over)) throw new DatabaseError('aborted')
  }

  private apply(sheet: Sheet, write: Write, series: WriteSeries): void {
    // Only the first write since the last round notes the former state, and it must do so before
    // `written` changes. Followers thus hear of 1, 2, 3 as one change from 1 to 3.
    if (!this.untold.has(sheet)) this.untold.set(sheet, sheet.after)
    sheet.written = applyWrite(sheet.after, write, this.now, series)
  }

  /** In a collection closed to him, not even an error may tell a caller whether a document exists. */
  private async checkMayKnowOf({ path, stored }: Sheet): Promise<void> {
    const { rights } = this.request
    const { reads } = this.planning
    if (!rights || reads.sight(rights, path.slice(0, -1)).rule !== false) return
    await reads.checkReadable(rights, path, stored, this.reader('before'))
  }

  private async checkRights(rights: Rights): Promise<void> {
    const sheets = this.changedSheets()
    const batch = sheets.map((sheet) => changeOf(sheet, sheet.before))
    const stored = this.reader('before')
    const context: WriteContext = {
      before: stored.find,
      after: this.reader('after').find,
      list: stored.list,
      batch,
      now: this.now,
      madeAt: this.request.madeAt ?? this.now,
    }
    // All rules finish before one of them refuses, so that none goes on reading for a write that is over.
    const verdicts = await Promise.allSettled(batch.map(async (change) => rights.checkWrite(change, context)))
    // Taken in the order of the sheets, so the refusal reported does not depend on which rule
    // finished first.
    verdicts.forEach((verdict, n) => {
      if (verdict.status === 'rejected') throw verdict.reason
      this.replace(sheets[n], verdict.value)
    })
  }

  /** Should the document itself hold a copy that changes, all its followers are told of that afterwards. */
  private async renewCopies({ path, followers }: NonNullable<WriteRequest['renewal']>): Promise<void> {
    const sheet = await this.draft.sheet(path)
    const stored = sheet.after
    if (!stored) return
    // With null as the former state, the followers treat the document as new and write their
    // copies in full.
    await this.complete(sheet, null, followers)
    // `replace` does not touch `untold`, so a change made by completing has to be entered here by
    // hand.
    if (!sameValue(sheet.after, stored)) this.untold.set(sheet, stored)
    await this.follow([[changeOf(sheet, null), followers]])
  }

  private async complete(sheet: Sheet, before: Data | null, followers: readonly Follower[]): Promise<void> {
    for (const follower of followers) {
      // `after` is read anew each time, so each follower builds on what the one before it
      // returned. A deleted document has nothing to complete.
      if (!follower.complete || !sheet.after) continue
      const change = { ...changeOf(sheet, before), after: sheet.after }
      this.replace(sheet, await follower.complete(change, this.reader('after')))
    }
  }

  private async tellFollowers(): Promise<void> {
    const told = this.changedSheets().map((sheet) => ({
      sheet,
      before: this.untold.get(sheet) ?? null,
      followers: this.planning
        .followersOf(sheet.path.slice(0, -1))
        .filter(({ tellsPeople }) => !(tellsPeople && this.request.restores)),
    }))
    // Emptied before the followers run, so that what they write is gathered for the next round.
    this.untold = new Map()
    if (told.every(({ followers }) => followers.length === 0)) return

    // All documents are completed before any follower acts on them, so none sees a half-finished
    // one.
    for (const { sheet, before, followers } of told) await this.complete(sheet, before, followers)
    await this.follow(told.map(({ sheet, before, followers }) => [changeOf(sheet, before), followers]))
  }

  private async follow(changes: [DocumentChange, readonly Follower[]][]): Promise<void> {
    // A follower's writes are only noted. They take effect, in order, before anything is read from a collection that
    // they write to: mostly all together, which loads their documents at once.
    let applied = Promise.resolve()
    const turn = takeTurns()
    const written = new Set<string>()
    let seen = 0
    const applyNoted = () => {
      // `splice` empties the collector's own array in place, so writes noted from now on form the
      // next portion.
      const noted = writes.splice(0)
      seen = 0
      // Chained to the portion before it, so that portions take effect in order even if two reads
      // ask for them at once.
      return (applied = applied.then(async () => {
        const sheets = await Promise.all(noted.map((write) => this.draft.sheet(write.path)))
        const series = new WriteSeries()
        for (const [n, write] of noted.entries()) {
          this.apply(sheets[n], write, series)
          await turn()
        }
      }))
    }
    const settled = async (collection: Path) => {
      for (; seen < writes.length; seen++) written.add(writes[seen].path.slice(0, -1).join('/'))
      // `written` keeps its collections for this whole pass. A later read from one of them thus
      // also waits for a portion that is still being applied, even when nothing new is noted.
      if (written.has(collection.join('/'))) await applyNoted()
    }
    // If one request adds two counted notes, the first follower call notes a total of 1. The
    // second call's `find` has that applied first, reads 1 and notes 2.
    const { tx, writes } = transactionOver(<T>(path: Path) =>
      settled(path.slice(0, -1)).then(() => this.draft.find<T>('after', path)),
    )
    const list: Reader['list'] = (collection, constraints) =>
      settled(collection).then(() => this.draft.list('after', collection, constraints))
    const txWithLists = Object.assign(tx, { list })

    for (const [change, followers] of changes) {
      for (const follower of followers) {
        await follower.follow?.(change, txWithLists, this.request.rights?.uid ?? null)
        await turn()
      }
    }
    // Applies what no read has asked for.
    await applyNoted()
  }

  private changedSheets(): Sheet[] {
    // Leaves out a document that was both made and deleted since the last round: there is nothing
    // to tell of it.
    return [...this.untold].filter(([sheet, before]) => before || sheet.after).map(([sheet]) => sheet)
  }

  /** Rules and followers mostly give back what they got, so only the fields that differ are cleaned and resolved. */
  private replace(sheet: Sheet, data: Data | null): void {
    const { after, path } = sheet
    if (data === after) return
    sheet.written = data && applyWrite(after ?? {}, updateBetween(path, after ?? {}, data), this.now)
  }

  private reader(moment: Moment): Reader {
    return {
      find: (path) => this.draft.find(moment, path),
      list: (collection, constraints) => this.draft.list(moment, collection, constraints),
    }
  }
}

function changeOf(sheet: Sheet, before: Data | null): DocumentChange {
  return { path: sheet.path, id: sheet.address.id, before, after: sheet.after }
}

/**
 * From { a: 1, b: 2 } to { a: 1, c: 3 } this removes `b` and sets `c`. Values are compared by
 * identity, so an equal object built anew is written again.
 */
function updateBetween(path: Path, old: Data, wanted: Data): Write {
  const gone = Object.keys(old).filter((name) => ownField(wanted, name) === undefined)
  const given = Object.keys(wanted).filter((name) => wanted[name] !== undefined && wanted[name] !== ownField(old, name))
  const writer = collectWrites()
  // Each name is a path of one part, so a dot within it does not lead into a nested field.
  writer.update(path, [
    ...gone.map((name) => [[name], removeField()] as const),
    ...given.map((name) => [[name], wanted[name]] as const),
  ])
  return writer.writes[0]
}
