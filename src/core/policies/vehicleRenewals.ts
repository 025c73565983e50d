// Of several cars whose cover ends together: which does a policy renew that names none of them?
import {
  type Cover,
  earliestDays,
  insuresSame,
  keepsNumber,
  lacksPlate,
  mayContinue,
  premiumOf,
  type Renewals,
  wasTold,
} from './covers'

/** Renewed by a policy that tells so, as one that names the car. */
function isSurelyRenewed(
  covers: readonly Cover[],
  renewals: Renewals,
  tells: (ended: Cover, renewal: Cover) => boolean,
): (cover: Cover) => boolean {
  const byPlace = new Map(covers.map((cover) => [cover.index, cover]))
  return (cover) => {
    const renewal = byPlace.get(renewals.get(cover.index) ?? -1)
    return !!renewal && tells(cover, renewal)
  }
}

/** A number for each car. One without a plate counts by itself. */
function numberedCars(covers: readonly Cover[]): Map<Cover, number> {
  const byMark = new Map<string, number>()
  return new Map(
    covers.map((cover, place) => {
      const marks = lacksPlate(cover) ? [] : cover.insured.same
      const car = marks.map((mark) => byMark.get(mark)).find((known) => known !== undefined) ?? place
      for (const mark of marks) byMark.set(mark, car)
      return [cover, car]
    }),
  )
}

const smallestFleet = 3

/** Marks the cars of whoever has had so many at once, when the latest cover began. */
export function markFleet(cars: readonly Cover[]): void {
  const latest = cars.reduce((day, { start }) => Math.max(day, start ?? day), 0)
  const known = cars.flatMap(({ end, insured }) => (end >= latest && insured.same.at(-1)) || [])
  if (new Set(known).size >= smallestFleet) for (const car of cars) car.isOfFleet = true
}

/** Whoever renews all cars of a company by one policy pays at least this much of what they have cost. */
const leastShare = 0.75

/** Takes a company's policies for cars and transport, and gives those that one policy for all of them renews. */
export function addFleetRenewals(covers: readonly Cover[], renewals: Renewals): ReadonlySet<Cover> {
  const renewed = new Set<Cover>()
  if (covers.length <= smallestFleet) return renewed
  // All cars of a fleet may have one number.
  const isNamed = isSurelyRenewed(covers, renewals, insuresSame)
  const fleets = new Map<number, Cover[]>()
  for (const cover of covers) {
    if (cover.end === Infinity || (cover.kind !== 'motor' && lacksPlate(cover)) || isNamed(cover)) continue
    fleets.set(cover.end, fleets.get(cover.end) ?? [])
    fleets.get(cover.end)?.push(cover)
  }
  const dearest = new Map<number, Cover>()
  for (const cover of covers) {
    if (cover.start === null || !lacksPlate(cover) || wasTold(cover)) continue
    const other = dearest.get(cover.start)
    if (!other || premiumOf(cover) > premiumOf(other)) dearest.set(cover.start, cover)
  }
  // Each renews one so far, and has to pay for that one too.
  const renewedBy = new Map(covers.map((cover) => [renewals.get(cover.index), cover]))
  for (const [end, fleet] of fleets) {
    const isLeftOut = (cover: Cover) => !renewals.has(cover.index)
    if (!fleet.some(isLeftOut) || new Set(numberedCars(fleet).values()).size < smallestFleet) continue
    const renewal = daysAround(end + 1)
      .map((day) => dearest.get(day))
      .find((cover) => cover && cover.end > end && paysFor(cover, fleet, renewedBy.get(cover.index)))
    if (!renewal) continue
    dearest.delete(renewal.start!)
    for (const cover of fleet) {
      renewals.set(cover.index, renewal.index)
      renewed.add(cover)
    }
  }
  return renewed
}

/** The nearest first. */
function daysAround(day: number): number[] {
  return Array.from({ length: 2 * earliestDays + 1 }, (_, n) => day + (n % 2 ? -1 : 1) * Math.ceil(n / 2))
}

function paysFor(renewal: Cover, fleet: readonly Cover[], other = fleet[0]): boolean {
  if (!mayContinue(renewal, fleet[0], fleet[0].end - renewal.start!)) return false
  const cost = [...new Set([...fleet, other])].reduce((sum, cover) => sum + premiumOf(cover), 0)
  return cost > 0 && premiumOf(renewal) >= leastShare * cost
}

/** Cars whose cover ends within so many days of each other may be taken for one another. */
const togetherDays = 7

/**
 * Cars with a plate that end together are renewed by policies without one if there are as many of these as cars. Fewer
 * renew none, since nobody knows which; they are given back.
 */
export function undoGuesses(covers: readonly Cover[], settled: ReadonlySet<Cover>, renewals: Renewals): Cover[] {
  const known = covers.filter((cover) => !lacksPlate(cover) && cover.end < Infinity && !settled.has(cover))
  if (known.length < 2) return []
  // A number that two cars have doesn't tell either.
  const numberOf = ({ number, end }: Cover) => `${number} ${end}`
  const once = new Set<string>()
  const shared = new Set(known.map(numberOf).filter((number) => once.has(number) || !once.add(number)))
  const isKnown = isSurelyRenewed(
    covers,
    renewals,
    (ended, renewal) => insuresSame(ended, renewal) || (keepsNumber(ended, renewal) && !shared.has(numberOf(ended))),
  )
  const open = known.filter((cover) => !isKnown(cover)).sort((one, other) => one.end - other.end)
  const cars = numberedCars(open)
  const [carsNear, renewalsNear] = [new Tally(), new Tally()]
  const count = (cover: Cover, by: number) => {
    carsNear.add(cars.get(cover), by)
    renewalsNear.add(renewals.get(cover.index), by)
  }
  let [first, next] = [0, 0]
  const decided = open.map((cover) => {
    while (next < open.length && open[next].end <= cover.end + togetherDays) count(open[next++], 1)
    while (open[first].end < cover.end - togetherDays) count(open[first++], -1)
    const own = renewals.get(cover.index)
    if (carsNear.size < 2) return own
    return renewalsNear.size < carsNear.size ? undefined : (own ?? renewalsNear.keys().next().value)
  })
  const given = new Set<number>()
  for (const [place, { index }] of open.entries()) {
    const [before, renewal] = [renewals.get(index), decided[place]]
    if (renewal !== undefined) renewals.set(index, renewal)
    else if (before !== undefined && renewals.delete(index)) given.add(before)
  }
  for (const renewal of renewals.values()) given.delete(renewal)
  return covers.filter(({ index }) => given.has(index))
}

/** How often each number is there. */
class Tally extends Map<number, number> {
  add(key: number | undefined, by: number): void {
    if (key === undefined) return
    const times = (this.get(key) ?? 0) + by
    if (times > 0) this.set(key, times)
    else this.delete(key)
  }
}
