import { expect, test } from 'vitest'
import {
  addManualFact,
  dismissFact,
  groupFacts,
  mergeLifeFacts,
  normalizeLifeFact,
  relabelFact,
  topFacts,
} from './lifeFacts'

const now = new Date('2026-03-20T12:00')
const learn = (...raw: object[]) => mergeLifeFacts([], raw, { now }).facts

test.each([
  [
    { type: 'child', data: { name: 'Ola', age: '12 lat' } },
    { label: 'Ola', data: { name: 'Ola', birthYear: 2014 } },
  ],
  [
    { type: 'trip', label: ' Rzym\n latem ', when: '2026-13', data: { when: '2026-07' } },
    { label: 'Rzym latem', data: {} },
  ],
  [{ type: 'child', age: 130 }, null],
  [{ type: 'constructor', label: 'x' }, null],
])('%j is read as %j', (raw, expected) => {
  const fact = normalizeLifeFact(raw, now)
  expect(fact && { label: fact.label, data: fact.data }).toEqual(expected)
})

test.each([
  [{ type: 'child', birthYear: 2014 }, { type: 'child', birthYear: 2015 }, 1],
  [{ type: 'child', name: 'Ola', birthYear: 2014 }, { type: 'child', name: 'Ala', birthYear: 2014 }, 2],
  [{ type: 'spouse', label: 'Żona' }, { type: 'spouse', label: 'Anna' }, 1],
  [{ type: 'car', label: 'Škoda' }, { type: 'car', label: 'skoda' }, 1],
  [{ type: 'later', label: 'x', area: 'dom' }, { type: 'later', label: 'x', area: 'auto' }, 2],
])('%j and %j are %i facts', (first, second, count) => {
  expect(learn(first, second)).toHaveLength(count)
})

test('merging adds details without touching the given list, and tells when nothing is new', () => {
  const known = learn({ type: 'child', name: 'Ola' })
  const { facts, changed } = mergeLifeFacts(known, [{ type: 'child', name: 'Ola', age: 9 }], { source: 'apk', now })
  expect([changed, known[0].data]).toEqual([true, { name: 'Ola' }])
  expect(facts).toMatchObject([{ id: known[0].id, source: 'apk', data: { name: 'Ola', birthYear: 2017 } }])
  expect(mergeLifeFacts(facts, [{ type: 'child', name: 'Ola' }], { now }).changed).toBe(false)
})

test('a removed fact is not learned again', () => {
  const [car] = learn({ type: 'car', label: 'Fiat' })
  const { facts, changed } = mergeLifeFacts(dismissFact([car], car.id), [
    { type: 'car', label: 'Fiat', when: '2026-05' },
  ])
  expect([changed, groupFacts(facts)]).toEqual([false, []])
})

test('a spouse without group insurance gives a second fact, once', () => {
  const spouse = { type: 'spouse', relation: 'Żona', label: 'Żona, brak grupówki' }
  expect(learn(spouse, spouse)).toMatchObject([{ type: 'spouse' }, { type: 'no_group', data: { relation: 'żona' } }])
})

test('the summary begins with the family, then what is coming up', () => {
  const facts = learn(
    { type: 'car', label: 'Fiat' },
    { type: 'trip', label: 'Rzym', when: '2026-03' },
    { type: 'child', label: 'Syn, uczeń', age: 15 },
  )
  expect(topFacts(facts, 2, now).map(({ text }) => text)).toEqual(['Syn (15)', 'Rzym'])
})

test('edits by hand need a label and a known type', () => {
  const facts = addManualFact([], 'Szachy')
  expect(relabelFact(facts, facts[0].id, '  ')).toBe(facts)
  expect(addManualFact(facts, 'Kot', 'pet')).toBe(facts)
  expect(relabelFact(facts, facts[0].id, 'x'.repeat(100))[0].label).toHaveLength(60)
})
