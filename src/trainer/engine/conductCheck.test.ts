/*
 * Feeds Polish sentences to the keyword rules and compares the code of the first finding, then
 * checks whose lines reach those rules, and last where a long talk is cut. Nothing is shared
 * between the tests.
 */
import { expect, test } from 'vitest'
import { kontrolaPojec, linieAgenta } from './conductCheck'
import { podzielTranskrypcje } from './transcriptParts'

// `undefined` stands for a sentence that breaks no rule. Near twins differ in what decides: the
// mention of "składki" clears the first T1 sentence.
test.each([
  ['Suma ubezpieczenia to 120 zł miesięcznie.', 'T1'],
  ['Suma ubezpieczenia rośnie, gdy doda Pan 120 zł miesięcznie składki.', undefined],
  ['Składka to 2 tysiące.', 'T1'],
  ['Za tę składkę wypłacają 200 tysięcy.', undefined],
  ['Zawał to przecież nieszczęśliwy wypadek.', 'T7'],
  ['Zawał to nie wypadek.', undefined],
  ['Pieniądze dla uposażonego wejdą do spadku.', 'T3'],
  ['Ma Pan gwarantowaną wypłatę!', 'U4'],
  ['Nic Pan nie traci.', 'U4'],
  ['To działa jak lokata.', 'U5'],
  ['Od umowy może Pan odstąpić w 14 dni.', 'T12'],
  ['Od umowy może Pan odstąpić w 30 dni.', undefined],
  ['Od takiej umowy nie można odstąpić.', 'T12'],
])('%s', (sentence, code) => {
  expect(kontrolaPojec([{ tekst: `Dzień dobry. ${sentence}` }])[0]?.kod).toBe(code)
})

test('only the agent is checked where the speakers are known, and a sentence said twice counts once', () => {
  // The client's line holds "jak lokata" too, so a second quote would show that his words had been
  // checked.
  const talk = 'Klient: To jak lokata?\nAgent: Tak, jak lokata. Tak, jak lokata.'
  expect(kontrolaPojec(linieAgenta(talk)).map(({ cytat }) => cytat)).toEqual(['Tak, jak lokata.'])
  expect(kontrolaPojec(linieAgenta('To jak lokata.'))).toHaveLength(1)
})

// In the first case the 70 letters and their full stop make 71, and the blank at the cut belongs
// to neither part.
test.each([
  ['after the last sentence', `${'a'.repeat(70)}. ${'b'.repeat(40)}`, [71, 40]],
  ['between words where no sentence ends late enough', `Tak. ${'a'.repeat(40)} ${'b'.repeat(70)}`, [45, 70]],
  ['hard where there is no blank', 'a'.repeat(150), [100, 50]],
])('a long talk is cut %s', (_, talk, lengths) => {
  expect(podzielTranskrypcje(talk, 100).map((part) => part.length)).toEqual(lengths)
})
