import { addressColumns } from '../storage/address'
import type { Sql } from '../storage/sql'
import type { Change } from '../storage/StoredDocument'
import { documentAfter, type Commit, type Plan } from './Plan'

export interface Outcome {
  /** For each plan; null when it has to be worked out again, or was answered before. */
  commits: (Commit | null)[]
  changes: Change[]
}

// JSON never holds a bare line break. As lines it needs no escaping, which in an array costs both sides dearly.
const joinLines = (texts: (string | null | undefined)[]) => texts.join('\n')
const lines = (parameter: number) => `string_to_array($${parameter}, chr(10), '')`

/** One statement for all plans, of which none may write what another touches. */
export async function storePlans(sql: Sql, plans: readonly Plan[]): Promise<Outcome> {
  const steps = plans.flatMap((plan) => plan.steps)
  const answers = plans.flatMap(({ answer }, number) => (answer ? [{ ...answer, number }] : []))
  const [{ stale, ...commit }] = await sql<Commit & { stale: number[] }>(
    `select stale, new_version as version, new_xid as xid
     from write_documents($1, $2, $3, $4, $5, ${lines(6)}, ${lines(7)}, ${lines(8)}, $9, $10, $11, $12)`,
    [
      plans.flatMap((plan, number) => plan.steps.map(() => number)),
      ...addressColumns(steps),
      steps.map(({ seen }) => seen?.version ?? 0),
      steps.map(({ next }) => next !== undefined),
      joinLines(steps.map(({ next }) => next && JSON.stringify(next.keys))),
      joinLines(steps.map(({ next }) => next?.data)),
      joinLines(steps.map(({ next }) => next?.marks)),
      answers.map(({ number }) => number),
      answers.map(({ uid }) => uid),
      answers.map(({ id }) => id),
      answers.map(({ code }) => code),
    ],
    'write_documents',
  )

  const commits = plans.map((_, number) => (stale.includes(number) ? null : commit))
  const changes = plans
    .flatMap((plan, number) => (commits[number] ? plan.steps : []))
    .filter((step) => step.next !== undefined)
    .map((step) => ({
      xid: commit.xid,
      version: commit.version,
      collection: step.collection,
      id: step.id,
      oldKeys: step.seen?.keys ?? null,
      document: documentAfter(step, commit),
    }))
  return { commits, changes }
}
