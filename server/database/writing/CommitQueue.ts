import { SqlFailure, type Sql } from '../storage/sql'
import type { Change } from '../storage/StoredDocument'
import type { Commit, Plan } from './Plan'
import { storePlans } from './storePlans'

const lanes = 4
const stepsInGroup = 500
const fewestPlansWorthALane = 4

interface Waiting {
  plan: Plan
  resolve(commit: Commit | null): void
  reject(error: unknown): void
}

/** Waiting plans share a transaction, and with it the wait for the disk. Each keeps its own outcome. */
export class CommitQueue {
  private waiting: Waiting[] = []
  private running = 0
  private isScheduled = false

  constructor(
    private readonly sql: Sql,
    private readonly onCommitted: (changes: Change[]) => void,
  ) {}

  /** Null when the plan is stale. */
  commit(plan: Plan): Promise<Commit | null> {
    return new Promise((resolve, reject) => {
      this.waiting.push({ plan, resolve, reject })
      this.schedule()
    })
  }

  private schedule(): void {
    if (this.isScheduled || this.waiting.length === 0 || this.running === lanes) return
    this.isScheduled = true
    process.nextTick(async () => {
      this.isScheduled = false
      const group = this.takeGroup()
      this.running++
      this.schedule()
      await this.run(group)
      this.running--
      this.schedule()
    })
  }

  /** A fair share for one lane. Were all taken at once, database and server would only ever work in turns. */
  private takeGroup(): Waiting[] {
    const share = Math.max(this.waiting.length / (lanes - this.running), fewestPlansWorthALane)
    const group: Waiting[] = []
    const isWritten = new Map<string, boolean>()
    this.waiting = this.waiting.filter((item) => {
      if (group.length >= share || isWritten.size >= stepsInGroup) return true
      const claims = claimsOf(item.plan)
      const collides = ([key, writes]: Claim) => isWritten.has(key) && (writes || isWritten.get(key))
      if (claims.some(collides)) return true
      for (const [key, writes] of claims) isWritten.set(key, writes)
      group.push(item)
      return false
    })
    return group
  }

  private async run(group: Waiting[]): Promise<void> {
    try {
      const plans = group.map((item) => item.plan)
      const { commits, changes } = await storePlans(this.sql, plans)
      // Before the answers: a screen never falls back to the old value.
      this.onCommitted(changes)
      group.forEach((item, n) => item.resolve(commits[n]))
    } catch (error) {
      const isFaultOfOne = group.length > 1 && error instanceof SqlFailure && error.isAboutValues
      for (const item of group) {
        if (isFaultOfOne) await this.run([item])
        else item.reject(error)
      }
    }
  }
}

type Claim = [key: string, writes: boolean]

function claimsOf({ steps, answer }: Plan): Claim[] {
  const claims = steps.map((step): Claim => [step.key, step.next !== undefined])
  return answer ? [...claims, [`${answer.uid} ${answer.id}`, true]] : claims
}
