/*
 * Checks the rules of the offer form: ids of own items, the limit, faults of a partner, replacing
 * by name and the mortgage statement. The time is passed in wherever an id or date depends on it.
 */
import { expect, test } from 'vitest'
import { offerToEdit, offerToSave, partnerFault, pustyPartner, withOwnItem, withPartner } from './officeOffer'

const now = Date.parse('2026-03-01T10:00:00Z')
const timeId = `p${now.toString(36)}`

// A name that leaves nothing for a slug gets the time in base 36 instead. Null stands for a
// refusal: no letter or digit, or an id already in the list.
test.each([
  ['Ubezpieczenie zwierząt', 'ubezpieczenie-zwierzat'],
  ['Пенсии', timeId],
  ['  ŁÓDŹ  ', 'odz'],
  ['!!! -', null],
  ['doradztwo', null],
])('the own item "%s" gets the id %s', (typed, id) => {
  const items = [{ id: 'doradztwo', nazwa: 'Doradztwo' }]
  expect(withOwnItem(items, typed, now)[1]?.id ?? null).toBe(id)
})

test('a ninth own item is not added', () => {
  const eight = Array.from({ length: 8 }, (_, n) => ({ id: `i${n}`, nazwa: `I${n}` }))
  // `toBe` asks for the same array, not an equal one, because the form recognises a refusal by
  // that.
  expect(withOwnItem(eight, 'Dziewiąta', now)).toBe(eight)
})

test.each([
  [{ nazwa: 'Kancelaria', telefon: '600' }, null],
  [{ nazwa: 'Kancelaria', link: 'HTTPS://a.example' }, null],
  [{ nazwa: 'Kancelaria' }, 'brak'],
  [{ telefon: '600' }, 'brak'],
  [{ nazwa: 'Kancelaria', link: 'http://a.example' }, 'linkZly'],
  [{ nazwa: 'Kancelaria', telefon: '600', link: 'javascript:alert(1)' }, 'linkZly'],
])('a partner %j: %s', (fields, fault) => {
  expect(partnerFault({ ...pustyPartner, ...fields })).toBe(fault)
})

test('a partner of the same name replaces the one who was there', () => {
  const one = withPartner([], { ...pustyPartner, nazwa: 'Warsztat Ą', telefon: '1' }, now)
  const two = withPartner(
    [...one, { ...pustyPartner, id: 'b', nazwa: 'B' }],
    { ...pustyPartner, nazwa: 'warsztat a' },
    now,
  )
  // Both spellings give "warsztat-a". The replacement goes to the end, so "b" now comes first.
  expect(two.map(({ id }) => id)).toEqual(['b', 'warsztat-a'])
})

test('the statement on mortgages is kept, made anew or dropped with them', () => {
  const stored = { data: '2025-01-01', kto: 'ola@kelvo.example' }
  const offer = offerToEdit({ kredytHipoteczny: true, oswiadczenieKnf: stored })
  // The earlier statement keeps its author although somebody else is saving.
  expect(offerToSave(offer, 'jan@kelvo.example', now).oswiadczenieKnf).toBe(stored)
  expect(offerToSave({ kredytHipoteczny: true }, 'jan@kelvo.example', now).oswiadczenieKnf).toEqual({
    data: '2026-03-01T10:00:00.000Z',
    kto: 'jan@kelvo.example',
  })
  expect(offerToSave({ ...offer, kredytHipoteczny: false }, 'jan@kelvo.example')).not.toHaveProperty('oswiadczenieKnf')
})
