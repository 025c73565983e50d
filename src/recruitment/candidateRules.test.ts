/*
 * Checks the recruitment rules as plain functions, without a database or a screen: waiting times,
 * search, stage changes, offer statistics, duplicates, the bench, referrals and the cleaning of
 * typed values. Dates are counted back from one fixed moment, which is passed in wherever waiting
 * time matters, so the results do not depend on the day of the run. The candidate helper fills in
 * the fields that a case does not care about.
 */
import { expect, test } from 'vitest'
import type { Stored } from '@/core/database/documents'
import { mergeForm } from '@/core/merging/mergeForm'
import type { Kandydat } from '@/core/records/recruitment'
import { isLinkedInProfile, normalizujZrodlo } from '@/core/recruitment/answers'
import { ratingToEdit } from '@/core/recruitment/interview'
import { findStage, stageChange } from '@/core/recruitment/stages'
import { budujTabliceKandydatow, dniWEtapie, kandydatZalega, pasujeDoSzukania } from './board/candidateBoard'
import {
  candidatesOnBench,
  otherApplications,
  podsumowaniePolecen,
  postepWdrozenia,
  statystykiOferty,
} from './candidateSummaries'

const now = Date.parse('2026-03-10T12:00Z')
const daysAgo = (days: number) => new Date(now - days * 86_400_000).toISOString()
/**
 * By default a new candidate created at the fixed moment, who has therefore waited 0 days. Fields
 * given by the case override this.
 */
const candidate = (fields: Partial<Stored<Kandydat>>) =>
  ({
    id: 'k',
    imie: '',
    nazwisko: '',
    etap: 'nowy',
    utworzono: daysAgo(0),
    historia: [],
    ...fields,
  }) as Stored<Kandydat>

// The limit is inclusive and works on whole days: 3 is too long for nowy, while 2.9 is cut to 2
// and is not. The stage kontakt has no limit, so even 90 days pass.
test.each([
  ['nowy', 3, true],
  ['nowy', 2.9, false],
  ['rozmowa', 4, false],
  ['rozmowa', 5, true],
  ['kontakt', 90, false],
] as const)('in the stage %s for %s days he has waited too long: %s', (etap, days, isStale) => {
  const moved = { kiedy: daysAgo(days), kto: '', co: 'Etap: x' }
  const noted = { kiedy: daysAgo(0), kto: '', co: 'Notatka: dzwoniłem' }
  // Both other dates are traps: counting from creation would give 99 days, and counting from the
  // later note would give 0.
  const one = candidate({ etap, utworzono: daysAgo(99), historia: [moved, noted] })
  expect(dniWEtapie(one, now)).toBe(Math.floor(days))
  expect(kandydatZalega(one, now)).toBe(isStale)
})

// Plain letters must find Polish ones, and every word has to match. The digits 0123 are found
// across the space in the phone number, whereas 60 is expected to find nothing although the number
// contains it.
test.each([
  ['lodz', true],
  ['ola lodz', true],
  ['ola warszawa', false],
  ['0123', true],
  ['60', false],
])('the search for "%s" finds Ola from Łódź: %s', (query, isFound) => {
  expect(pasujeDoSzukania({ imie: 'Ola', miasto: 'Łódź', telefon: '+48 601 234 567' }, query)).toBe(isFound)
})

test('a stage that nobody knows stands among the new ones, and the longest waiting come first', () => {
  // The cast lets in a stage outside the type. This candidate has waited 0 days and the other 9,
  // so it comes second in the first column.
  const odd = candidate({ id: 'odd', etap: 'dawny' as never })
  const old = candidate({ id: 'old', utworzono: daysAgo(9) })
  const gone = candidate({ id: 'gone', etap: 'rezygnacja' })
  const { kolumny, zamknieci } = budujTabliceKandydatow([odd, old, gone], { teraz: now })
  expect(kolumny[0].karty.map(({ id }) => id)).toEqual(['old', 'odd'])
  expect(zamknieci.map(({ karty }) => karty.length)).toEqual([0, 1])
})

// No stage at all reads as the first one. The reason appears in brackets only when given, and a
// move to a stage that is still open must not write a decision.
test.each([
  [undefined, 'kontakt', '', 'Etap: Nowe → Kontakt', undefined],
  ['rozmowa', 'odrzucony', 'Inny powód', 'Etap: Rozmowa → Odrzuceni (Inny powód)', { powod: 'Inny powód' }],
  ['decyzja', 'przyjety', '', 'Etap: Decyzja → Przyjęci', { jaka: 'przyjety' }],
])('from %s to %s the timeline says so', (etap, next, powod, co, decyzja) => {
  const { fields, entry } = stageChange({ etap }, findStage(next)!, { kto: 'ja', kiedy: 'teraz', powod })
  expect(entry.co).toBe(co)
  if (decyzja) expect(fields.decyzja).toMatchObject(decyzja)
  else expect(fields).not.toHaveProperty('decyzja')
})

// The offer has 4 applications through the page, 2 entered by hand and 1 forgotten, which makes 7;
// the candidate of another offer is left out. Only the 4 and the forgotten one count against
// visits: 5 of 200 is 2.5 percent. Two spellings of one source are added up under a single label,
// giving 6.
test('visits count against applications through the page alone, also those of people forgotten since', () => {
  const own = { stronaId: 'o', zrodlo: 'fb' }
  const candidates = [
    ...Array.from({ length: 4 }, () => candidate(own)),
    ...['polecenie', 'facebook'].map((zrodlo) => candidate({ ...own, zrodlo, zrodloWpisu: 'reczne' })),
    candidate({ stronaId: 'inna' }),
  ]
  const forgotten = [{ etap: 'odrzucony', zrodlo: 'fb' }]
  const figures = (wejscia?: number) => statystykiOferty({ id: 'o', wejscia, forgotten } as never, candidates)
  expect(figures(200)).toMatchObject({
    zgloszenia: 7,
    konwersja: 2.5,
    zrodla: [
      ['Facebook', 6],
      ['Polecenia', 1],
    ],
  })
  // Without visits there is nothing to divide by, so the rate is null rather than 0.
  expect(figures()).toMatchObject({ wejscia: 0, konwersja: null })
})

// A shared address or phone is not enough, since a couple may share both; the first name must
// agree as well. Case, an added second name and the way the phone is written do not matter. The
// same name with neither contact in common is somebody else, and the application itself is not
// among its own matches.
test('one person who answers two offers is found by address or phone, and a couple is two', () => {
  const person = (id: string, fields: Partial<Kandydat>) =>
    candidate({ id, imie: 'Jan', nazwisko: 'Lis', email: 'lis@poczta.pl', telefon: '601 100 200', ...fields })
  const others = [
    person('same address', { telefon: '' }),
    person('same phone', { email: '', imie: 'JAN Maria', telefon: '+48601100200' }),
    person('wife', { imie: 'Anna' }),
    person('namesake', { email: '', telefon: '602 100 200' }),
  ]
  const found = otherApplications(person('k', {}), [person('k', {}), ...others])
  expect(found.map(({ id }) => id)).toEqual(['same address', 'same phone'])
})

test('a mark that was set and taken back leaves the one that a colleague has given', () => {
  const opened = ratingToEdit(undefined)
  // Clearing komunikacja brings it back to how the form was opened, so it is no change and the
  // stored 4 survives. Only motywacja was really edited, and the empty list says that nobody's
  // mark was overwritten.
  const edited = { ...opened, oceny: { ...opened.oceny, komunikacja: null, motywacja: 5 } }
  const stored = ratingToEdit({ oceny: { komunikacja: 4 }, notatki: {}, podsumowanie: '' })
  const { merged, replaced } = mergeForm({ opened, edited }, stored)
  expect([merged.oceny, replaced]).toMatchObject([{ komunikacja: 4, motywacja: 5 }, []])
})

test('whoever was asked from the bench and hired by another application has left it', () => {
  const benched = {
    etap: 'odrzucony',
    lawka: { od: '' },
    zgody: { rekrutacja: true, przyszle: true, kiedy: '' },
  } as const
  // The address is built from the first name, so the two applications of one person share it.
  const on = (id: string, fields: Partial<Kandydat>) =>
    candidate({ id, ...benched, email: `${fields.imie}@poczta.pl`, nazwisko: 'Lis', ...fields })
  const candidates = [
    on('jan', { imie: 'Jan' }),
    on('ola', { imie: 'Ola' }),
    on('jan again', { imie: 'Jan', etap: 'przyjety' }),
  ]
  // The hired application is not on the bench itself and also removes the earlier one of the same
  // person.
  expect(candidatesOnBench(candidates).map(({ id }) => id)).toEqual(['ola'])
})

// All 3 referrals count, but only 2 were hired. Of the bonuses, 500 is already paid and 100
// belongs to someone not hired, which leaves 300, given as text and summed as a number. The
// blocked account is not counted as having stayed.
test('bonuses are owed for the hired only, and who was blocked has not stayed', () => {
  const hired = (uid: string, polecenie: object) =>
    candidate({ etap: 'przyjety', kontoAgenta: { uid } as never, polecenie: { uid: 'x', ...polecenie } as never })
  const candidates = [
    hired('a', { premia: '300' }),
    hired('b', { premia: 500, wyplacona: true }),
    candidate({ polecenie: { uid: 'x', premia: 100 } as never }),
  ]
  expect(podsumowaniePolecen(candidates, [{ id: 'a' }, { id: 'b', isBlocked: true }])).toEqual({
    polecen: 3,
    przyjetychZPolecen: 2,
    zostalo: 1,
    zostaloZPolecen: 1,
    premiaDoWyplaty: 300,
  })
  // A step is done when it has a date: the empty one does not count, nor does the number in
  // knfNumer.
  expect(postepWdrozenia({ wdrozenie: { umowa: '2026-01-01', szkolenie: '', knfNumer: '1' } }).gotowe).toBe(1)
})

// A profile needs https, the real domain or a subdomain of it, and a path under /in/. An address
// that merely begins with the domain's name belongs to another host.
test.each([
  ['https://www.linkedin.com/in/ola', true],
  ['https://pl.linkedin.com/in/ola', true],
  ['http://www.linkedin.com/in/ola', false],
  ['https://linkedin.com.zlo.pl/in/ola', false],
  ['https://www.linkedin.com/company/x', false],
])('%s is a profile: %s', (address, isProfile) => expect(isLinkedInProfile(address)).toBe(isProfile))

// Letters with Polish marks are dropped, not replaced by plain ones, so the second word leaves
// only its d. When nothing remains, the source becomes polecenie.
test.each([
  ['Targi Łódź', 'targid'],
  ['ŁÓŻ ', 'polecenie'],
])('the source "%s" becomes "%s"', (typed, source) => expect(normalizujZrodlo(typed)).toBe(source))
