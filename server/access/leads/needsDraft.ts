import { isMap, sameValue } from '@/core/database/storedValues'
import { mergedDraftApk } from '@/core/needs/mergedDraftApk'
import type { DokumentApk } from '@/core/needs/needsDocument'
import type { LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { withoutFields } from '../fields'

/**
 * Two devices may fill in the same draft, one of them without a connection. Each says in `over` which form it has
 * changed, and what others have answered since stays.
 */
export function withAnswersOfOthers<T extends LeadFields>(before: LeadFields | null, after: T, now: number): T {
  const over = after.analizaSzkic?.over
  if (over === undefined) return after
  const written = withoutFields(after.analizaSzkic!, ['over'])
  const stored = before?.analizaSzkic
  if (!isMap(over) || !isMap(written.form) || !isMap(stored?.form)) return { ...after, analizaSzkic: written }

  const [opened, edited] = [over, written.form] as unknown as DokumentApk[]
  const merged = mergedDraftApk({ opened, edited }, stored.form)
  // The agent's own data are always those of the author.
  const form = written.autor === stored.autor ? merged : { ...merged, agent: edited.agent }
  const [savedAt, knownAt] = [written, stored].map(({ zapisano }) => Date.parse(String(zapisano)) || 0)
  // Pages pass over a draft that is not newer than theirs. The one that wrote this lacks the others' answers, too.
  const isNewer = savedAt > knownAt && sameValue(form, edited)
  const zapisano = isNewer ? written.zapisano : nowIso(Math.max(now, savedAt + 1, knownAt + 1))
  return { ...after, analizaSzkic: { ...written, form, zapisano } }
}
