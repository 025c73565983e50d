// Which of a client's policies a row tells of, and what that policy gets from it.
import { foldAccents } from '@/core/texts/foldText'
import { storedAmount } from '@/core/amounts/formatAmounts'
import { isPolicyActiveOn } from '@/core/policies/policies'
import {
  areSameTerms,
  daysApart,
  isYearApart,
  likenessOf,
  mostAlike,
  type PolicyTerms,
  termsOf,
} from '@/core/policies/policyTerms'
import type { Policy } from '@/core/records/policy'
import { dzisIso } from '@/core/time/today'
import type { ImportedRow } from './importedRow'

export interface JoinedPolicies {
  /** All that he has then, those that he had first, in their order. */
  policies: Policy[]
  added: Policy[]
  /** How many got something that they lacked. */
  completed: number
  /** The lines of the rows whose premium is another than that of their policy. */
  otherPremiums: number[]
  /** Of those with another last day of cover. */
  otherEnds: number[]
  /** Of those whose policies were left on somebody else's card. */
  leftOut: number[]
  /** Of those that call a policy ended that is active on the card. */
  ended: number[]
}

/** As insurers write it, without accents. */
const endedStatus = /rozwiaz|wypowiedz|anulow|odstap|zakoncz|wygas|nieaktywn|rezygn|terminated|cancel|expired|lapsed/

interface Place {
  policy: Policy
  terms: PolicyTerms
  stored?: Policy
  isTold?: boolean
}

type ToldPolicy = ImportedRow & { policy: Policy; terms: PolicyTerms }

/** `elsewhere` are those on his other cards, which he needs no second time. */
export function joinPolicies(
  stored: readonly Policy[],
  rows: readonly ImportedRow[],
  elsewhere: readonly Policy[] = [],
): JoinedPolicies {
  const places: Place[] = stored.map((policy) => ({ policy, terms: termsOf(policy), stored: policy }))
  const lines = {
    otherPremiums: [] as number[],
    otherEnds: [] as number[],
    leftOut: [] as number[],
    ended: [] as number[],
  }
  const noteEnd = ({ line, row }: ToldPolicy, { policy }: Place) => {
    if (endedStatus.test(foldAccents(row.status)) && isPolicyActiveOn(policy, dzisIso())) lines.ended.push(line)
  }
  /** Gives the rows that found no place. */
  const tell = (some: ToldPolicy[], find: (row: ToldPolicy) => Place | undefined) =>
    some.filter((row) => {
      const place = find(row)
      if (!place) return true
      const [premium, old] = [row.terms.premium, place.terms.premium]
      if (premium && old && premium !== old) lines.otherPremiums.push(row.line)
      if (row.terms.end && place.terms.end && row.terms.end !== place.terms.end) lines.otherEnds.push(row.line)
      place.policy = completedPolicy(place, row)
      place.terms = termsOf(place.policy)
      place.isTold = true
      noteEnd(row, place)
      return false
    })
  const ofSameNumber = ({ terms }: ToldPolicy) =>
    places
      .filter((place) => terms.number && place.terms.number === terms.number && !isYearApart(place.terms, terms))
      .sort((a, b) => daysApart(a.terms, terms) - daysApart(b.terms, terms))[0]

  let open = tell(policiesIn(rows), ofSameNumber)
  const isOpen = (place: Place, { terms }: ToldPolicy) => !place.isTold && likenessOf(place.terms, terms) > 0
  const likely = new Set(open.filter((row) => places.some((place) => isOpen(place, row))))
  for (let likeness = mostAlike; likeness > 0 && likely.size > 0; likeness -= 0.5) {
    const isSo = (place: Place, { terms }: ToldPolicy) => !place.isTold && likenessOf(place.terms, terms) === likeness
    open = tell(open, (row) => (likely.has(row) ? places.find((place) => isSo(place, row)) : undefined))
  }

  const others = elsewhere.map(termsOf)
  for (const row of open) {
    const { policy, terms, isOfOther, line } = row
    if (tell([row], ofSameNumber).length === 0) continue
    // Our own export tells of no policy: what somebody wrote beside a client who has some is about those.
    const isRemark = row.row.leadId && stored.length > 0 && !terms.number && !terms.start && !terms.end
    if (isOfOther) lines.leftOut.push(line)
    else if (!isRemark && !others.some((one) => areSameTerms(one, terms))) {
      places.push({ policy, terms })
      noteEnd(row, places.at(-1)!)
    }
  }
  return {
    policies: places.map(({ policy }) => policy),
    added: places.filter((place) => !place.stored).map(({ policy }) => policy),
    completed: places.filter((place) => place.stored && place.stored !== place.policy).length,
    ...lines,
  }
}

/** Rows alike in every cell are one; two flats that differ in any are two. */
function policiesIn(rows: readonly ImportedRow[]): ToldPolicy[] {
  const byCells = new Map(rows.map((row) => [row.cells, row]))
  const byPolicy = new Map<string, ToldPolicy[]>()
  for (const row of byCells.values()) {
    if (!row.policy) continue
    const terms = termsOf(row.policy)
    const { number, insurer, start, end } = terms
    const key = number && (start || end) ? [number, insurer, start, end].join('|') : row.cells
    byPolicy.set(key, [...(byPolicy.get(key) ?? []), { ...row, policy: row.policy, terms }])
  }
  return [...byPolicy.values()].flatMap(withSum)
}

/** A policy may have a row for each of its products, as OC, AC and NNW: it costs what they cost together. */
function withSum(parts: ToldPolicy[]): ToldPolicy[] {
  const [first] = parts
  const products = new Set(parts.map(({ terms }) => terms.product).filter(Boolean))
  if (parts.length === 1 || products.size < parts.length) return parts
  const premium = parts.reduce((sum, { terms }) => sum + (terms.premium ?? 0), 0)
  const policy = { ...first.policy, premium: premium ? storedAmount(premium) : '' }
  return [{ ...first, policy, terms: termsOf(policy) }]
}

/** The same object when it lacks nothing of what the row knows. */
function completedPolicy({ policy: stored, terms }: Place, { policy: from, terms: told }: ToldPolicy): Policy {
  const missing: Partial<Policy> = {
    ...(!terms.number && told.number && { number: from.number }),
    ...(!stored.members?.length && from.members?.length && { members: from.members }),
  }
  for (const name of ['insurer', 'product', 'policyCategory', 'startDate', 'endDate', 'premium'] as const) {
    if (!stored[name] && from[name]) Object.assign(missing, { [name]: from[name] })
  }
  return Object.keys(missing).length > 0 ? { ...stored, ...missing } : stored
}
