// Which of a client's policies continues which, and so which ones end with nothing after them.
import { foldForMatch } from '../texts/foldText'
import type { Lead } from '../records/lead'
import type { Policy, PolicyCategoryId } from '../records/policy'
import { dataIsoZTekstu } from '../time/readTimes'
import {
  costsAboutSame,
  type Cover,
  coverOf,
  dropLoneNumbers,
  earliestDays,
  everySort,
  insuresSame,
  isForTrip,
  keepsNumber,
  lacksPlate,
  mayContinue,
  partsBeside,
  premiumOf,
  type Renewals,
  wasTold,
} from './covers'
import { normalizujTowarzystwo } from './insurers'
import { clientPolicies, isGroupPolicy, samePolicy } from './policies'
import { policyCategoryOf } from './policyCategories'
import { numberKey } from './policyLikeness'
import { addFleetRenewals, markFleet, undoGuesses } from './vehicleRenewals'

/** An end is near from here on, on every screen and in what clients are told. */
export const endsSoonDays = 30

type Client = Pick<Lead, 'policies' | 'activePolicy' | 'clientType'>

export interface EndingPolicy {
  policy: Policy
  /** Its place among the client's policies. */
  index: number
  endDate: string
}

/** Whose cover ends in these days, both included, and is not renewed. */
export function endingPolicies(lead: Client, from: string, to: string): EndingPolicy[] {
  const ending = clientPolicies(lead)
    .map((policy, index) => ({ policy, index, endDate: dataIsoZTekstu(policy?.endDate) }))
    .filter(({ policy, endDate }) => endDate && endDate >= from && endDate <= to && !isGivenUp(policy))
  if (ending.length === 0) return []
  const renewals = renewalsOf(lead)
  return ending.filter(({ index }) => !renewals.has(index))
}

/** Of these, the ones that somebody has to renew. */
export function policiesToRenew(lead: Client, from: string, to: string): EndingPolicy[] {
  return endingPolicies(lead, from, to).filter(({ policy }) => !isForTrip(policy))
}

/** A shortened copy lacks what tells two cars apart, so it bears the answer. */
interface AnsweredPolicy extends Policy {
  isRenewed?: boolean
}

/** What such a copy says of each of the client's policies, whether it stands in the list or is his current one. */
export function renewalAnswers(lead: Client): (policy: Policy) => Pick<AnsweredPolicy, 'isRenewed'> {
  const policies = clientPolicies(lead)
  const renewals = renewalsOf(lead)
  return (policy) => {
    const isSame = (one: Policy) => samePolicy(one, policy)
    const place = policies.includes(policy) ? policies.indexOf(policy) : policies.findIndex(isSame)
    return { isRenewed: renewals.has(place) }
  }
}

/** The places of those of the client's policies that are renewed. */
export function renewalsOf(lead: Client): ReadonlySet<number> {
  const policies = clientPolicies(lead)
  const answers = policies.map((policy: AnsweredPolicy | null) => policy?.isRenewed)
  if (answers.every((isRenewed) => isRenewed === undefined)) return new Set(pairsAmong(lead, policies).keys())
  return new Set(answers.flatMap((isRenewed, place) => (isRenewed ? place : [])))
}

/** Each policy that is renewed, and the one that renews it, by their places. */
function pairsAmong(lead: Client, policies: readonly Policy[]): Renewals {
  // Most clients have one.
  if (policies.length < 2) return new Map()
  const kinds = new Map<PolicyCategoryId, Cover[]>()
  const ofFleets: Cover[] = []
  for (const [index, policy] of policies.entries()) {
    if (!policy || isGivenUp(policy) || isForTrip(policy)) continue
    const isOfCompany = isGroupPolicy(lead, policy)
    const kind = policyCategoryOf(policy, isOfCompany)
    const cover = coverOf(policy, index, kind)
    kinds.set(kind, kinds.get(kind) ?? [])
    kinds.get(kind)?.push(cover)
    if (isOfCompany && (kind === 'motor' || kind === 'transport')) ofFleets.push(cover)
  }
  markFleet(kinds.get('motor') ?? [])
  const renewals: Renewals = new Map()
  const several = [...kinds.values()].filter(({ length }) => length > 1)
  for (const covers of several) {
    dropLoneNumbers(covers)
    pairByTime(covers, covers, renewals)
  }
  const inFleets = addFleetRenewals(ofFleets, renewals)
  for (const covers of several) {
    const freed = undoGuesses(covers, inFleets, renewals)
    if (freed.length > 0) pairByTime(freed, covers.filter(lacksPlate), renewals)
    addJointRenewals(covers, renewals)
  }
  if (kinds.size > 1) {
    const covers = [...kinds.values()].flat()
    addRenewalsOfOtherKind(covers, renewals)
    addRenewalsOfUnknownKind(covers, renewals)
  }
  return renewals
}

/** A list's product may tell of another kind than whoever sold the policy, or of none. Its number goes on, or its name. */
function addRenewalsOfOtherKind(covers: readonly Cover[], renewals: Renewals): void {
  for (const keyOf of [({ policy }: Cover) => numberKey(policy.number), nameOf]) {
    const renewing = new Set(renewals.values())
    const groups = new Map<string, Cover[]>()
    for (const cover of covers.filter(({ index }) => !renewals.has(index) || !renewing.has(index))) {
      const key = keyOf(cover)
      groups.set(key, groups.get(key) ?? [])
      groups.get(key)?.push(cover)
    }
    groups.delete('')
    for (const alike of groups.values()) {
      for (const kind of new Set(alike.map((cover) => cover.kind))) {
        const isOpen = (cover: Cover) => cover.kind === kind && !renewing.has(cover.index)
        const others = alike.filter((cover) => cover.kind !== kind && !renewals.has(cover.index))
        if (others.length > 0) pairByTime(alike.filter(isOpen), others, renewals)
      }
    }
  }
}

/**
 * Another insurer's list may call a car's policy "Komfort 360", which tells no kind. It renews the one that ends the day
 * before, at about its price.
 */
function addRenewalsOfUnknownKind(covers: readonly Cover[], renewals: Renewals): void {
  const renewing = new Set(renewals.values())
  const isUnknown = ({ kind }: Cover) => kind === 'other'
  const begun = covers.filter((cover) => isUnknown(cover) && cover.start !== null && !renewing.has(cover.index))
  const byEnd = new Map<number, Cover[]>()
  for (const cover of begun.length > 0 ? covers : []) {
    if (isUnknown(cover) || wasTold(cover) || renewals.has(cover.index)) continue
    byEnd.set(cover.end, [...(byEnd.get(cover.end) ?? []), cover])
  }
  for (const cover of begun) {
    const isContinued = (ended: Cover) =>
      !renewals.has(ended.index) && costsAboutSame(cover, ended) && mayContinue(cover, ended, 0)
    const [ended, ...others] = wasTold(cover) ? [] : (byEnd.get(cover.start! - 1) ?? []).filter(isContinued)
    // Of two it may be either.
    if (ended && others.length === 0) renewals.set(ended.index, cover.index)
  }
}

function nameOf({ policy: { insurer, product } }: Cover): string {
  return insurer && product ? `${normalizujTowarzystwo(insurer)} ${foldForMatch(product)}` : ''
}

/** What a client told of in his portal renews only what he told of there. */
function pairByTime(renewing: readonly Cover[], covers: readonly Cover[], renewals: Renewals): void {
  pairUp(renewing.filter(wasTold), covers.filter(wasTold), renewals)
  pairUp(
    renewing.filter((cover) => !wasTold(cover)),
    covers,
    renewals,
  )
}

function isGivenUp(policy: Policy | null | undefined): boolean {
  return policy?.policyStatus === 'resignation'
}

// Pairs

const yearDays = 365

/**
 * Each policy renews one, the nearest in time: what lies close together is paired first, and before that the same car or
 * home, or what goes on under its number.
 */
const rounds: readonly { days: number; sameOnly?: boolean }[] = [
  { days: earliestDays, sameOnly: true },
  { days: 1 },
  { days: 7 },
  { days: earliestDays },
  { days: Infinity },
]

/** A cover at the day where it counts: a renewal where it stands, an ending where one would that leaves no gap. */
interface Point {
  cover: Cover
  day: number
}

/** Endings that share a mark, by day. */
interface Queue {
  points: Point[]
  next: number
  passed: Point[]
}

interface Line {
  renewals: (Point & { same: Queue[]; any: Queue[] })[]
  queues: Queue[]
}

function pairUp(covers: readonly Cover[], all: readonly Cover[], renewals: Renewals): void {
  const ending = all.filter(({ end }) => end < Infinity)
  const dated = covers.filter(({ start }) => start !== null)
  const undated = covers.filter(({ start, end }) => start === null && end < Infinity)
  const begun = pointsOf(dated, ({ start }) => start ?? 0)
  const lines = [lineOf(begun, () => pointsOf(ending, ({ end }) => end + 1))]
  // Without a first day it counts as lasting a year, or only as long as the one that it renews.
  const over = pointsOf(undated, ({ end }) => end)
  lines.push(lineOf(over, () => pointsOf(ending, (cover) => cover.end + usualDays(cover))))
  const used = new Set<Cover>()
  for (const round of rounds) for (const line of lines) pairWithin(line, round, renewals, used)
}

function usualDays({ start, end }: Cover): number {
  return start === null ? yearDays : Math.min(end - start + 1, yearDays)
}

function pointsOf(covers: readonly Cover[], dayOf: (cover: Cover) => number): Point[] {
  return covers.map((cover) => ({ cover, day: dayOf(cover) })).sort((one, other) => one.day - other.day)
}

function lineOf(renewals: readonly Point[], endings: () => readonly Point[]): Line {
  if (renewals.length === 0) return { renewals: [], queues: [] }
  const queues = new Map<string | number, Queue>()
  for (const point of endings()) {
    for (const mark of [...point.cover.insured.marks, ...numberMark(point.cover)]) {
      const queue = queues.get(mark)
      if (queue) queue.points.push(point)
      else queues.set(mark, { points: [point], next: 0, passed: [] })
    }
  }
  const marked = (marks: readonly (string | number)[]) => marks.flatMap((mark) => queues.get(mark) ?? [])
  const sorts = [...queues.keys()].filter((mark) => typeof mark === 'number')
  const without = Array.from({ length: everySort + 1 }, (_, own) => marked(sorts.filter((other) => !(other & own))))
  return {
    queues: [...queues.values()],
    renewals: renewals.map(({ cover, day }) => {
      const { marks, sorts } = cover.insured
      const same = marked([...cover.insured.same, ...numberMark(cover)])
      if (marks.length === 1) return { cover, day, same, any: without[sorts] }
      const shared = marks.filter((mark) => mark !== sorts)
      return { cover, day, same, any: [...marked(shared), ...without[sorts]] }
    }),
  }
}

function numberMark({ number }: Cover): string[] {
  return number ? [`number ${number}`] : []
}

/** How many endings are looked at on either side of a day, so that of several on one day the best is taken. */
const neighbours = 5

/** Walks along the days once. */
function pairWithin(
  { queues, renewals }: Line,
  { days, sameOnly }: (typeof rounds)[number],
  found: Renewals,
  used: Set<Cover>,
): void {
  for (const queue of queues) Object.assign(queue, { next: 0, passed: [] })
  for (const { cover, day, same, any } of renewals) {
    if (used.has(cover)) continue
    let nearest: Cover | undefined
    let distance = Infinity
    for (const queue of sameOnly ? same : any) {
      const { passed, points, next } = moveTo(day, queue, found)
      for (let n = 0; n < 2 * neighbours; n++) {
        const list = n < neighbours ? passed : points
        const place = n < neighbours ? passed.length - 1 - n : next + n - neighbours
        if (place < 0 || place >= list.length) continue
        const point = list[place]
        if (Math.abs(point.day - day) > distance) continue
        if (point.cover.end >= cover.end || !mayContinue(cover, point.cover, point.day - 1 - day)) continue
        if (found.has(point.cover.index)) continue
        if (sameOnly && !insuresSame(point.cover, cover) && !keepsNumber(point.cover, cover)) continue
        const apart = Math.abs(point.day - day) + unlikeness(point.cover.policy, cover.policy)
        if (apart > distance) continue
        const other = apart === distance && nearest
        if (other && changeBetween(point.cover, cover) >= changeBetween(other, cover)) continue
        nearest = point.cover
        distance = apart
      }
    }
    if (nearest && Math.floor(distance) <= days + 1) found.set(nearest.index, cover.index)
    // Whoever finds none at any distance will find none in a later round.
    else if (nearest || sameOnly) continue
    used.add(cover)
  }
}

/** "OC" and "AC" of one day are both continued by one "OC/AC", a farm's "Budynki" and "OC rolnika" by its package. */
function addJointRenewals(covers: readonly Cover[], renewals: Renewals): void {
  const byPlace = new Map(covers.map((cover) => [cover.index, cover]))
  const joint = covers.flatMap((ended) => {
    const renewal = byPlace.get(renewals.get(ended.index) ?? -1)
    if (!renewal || renewal.policy.zPaneluKlienta) return []
    const parts = partsBeside(ended, renewal).map(String)
    const others = parts.length > 0 ? parts : [otherPart(ended.policy.product, renewal.policy.product)]
    return others.filter(Boolean).map((other) => ({ ended, renewal, other }))
  })
  if (joint.length === 0) return
  const keyOf = (end: number, product: string, mark = '') => [end, product, mark].join('|')
  const open = new Map<string, Cover[]>()
  for (const cover of covers.filter(({ index }) => !renewals.has(index))) {
    const products = [wordsOf(cover.policy.product).join(' '), cover.farmParts && String(cover.farmParts)]
    for (const mark of cover.insured.same.length > 0 ? cover.insured.same : ['']) {
      for (const key of products.flatMap((product) => (product ? keyOf(cover.end, product, mark) : []))) {
        open.set(key, open.get(key) ?? [])
        open.get(key)?.push(cover)
      }
    }
  }
  for (const { ended, renewal, other } of joint) {
    const marks = new Set([...ended.insured.same, ...renewal.insured.same, ''])
    for (const list of [...marks].map((mark) => open.get(keyOf(ended.end, other, mark)) ?? [])) {
      while (list.length > 0 && renewals.has(list.at(-1)!.index)) list.pop()
      const cover = list.pop()
      if (!cover) continue
      renewals.set(cover.index, renewal.index)
      break
    }
  }
}

function wordsOf(product: string | undefined): string[] {
  return foldForMatch(product).split(' ').filter(Boolean).sort()
}

/** What the whole names beside this part of it; empty when it names no more, or not the part. */
function otherPart(part: string | undefined, whole: string | undefined): string {
  if (!part || !whole || part === whole) return ''
  const [words, all] = [part, whole].map((product) => new Set(wordsOf(product)))
  return [...words].every((word) => all.has(word)) ? [...all].filter((word) => !words.has(word)).join(' ') : ''
}

/** Less than a day: of two that end together, the same insurer's is renewed, and of his two the same product. */
function unlikeness(one: Policy, other: Policy): number {
  return (one.insurer === other.insurer ? 0 : 0.5) + (one.product === other.product ? 0 : 0.25)
}

/** Of two that are alike in all this: 0 for the one whose number goes on, else the less, the nearer its premium is. */
function changeBetween(ended: Cover, renewal: Cover): number {
  if (keepsNumber(ended, renewal)) return 0
  return 1 + Math.abs(premiumOf(ended) - premiumOf(renewal))
}

/** Those up to that day are passed then. On top of them lies one that nothing renews yet. */
function moveTo(day: number, queue: Queue, renewals: Renewals): Queue {
  const { points, passed } = queue
  const isRenewed = (point: Point | undefined) => !!point && renewals.has(point.cover.index)
  while (queue.next < points.length && (points[queue.next].day <= day || isRenewed(points[queue.next]))) {
    passed.push(points[queue.next++])
  }
  while (isRenewed(passed.at(-1))) passed.pop()
  return queue
}
