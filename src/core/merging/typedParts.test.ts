/*
 * Checks the round trip of what was typed into a form: `typedPart` keeps the difference between
 * the opened and the edited values, and `withTypedPart` lays it over a record that may have
 * changed since. The table runs on the shared record `opened`; two more tests take a form of
 * something new and a kept part that has no `over`.
 */
import { expect, test } from 'vitest'
import { typedPart, withTypedPart } from './typedParts'

const opened = {
  name: 'Anna',
  phone: '601',
  notes: '',
  contact: { email: 'a@x.pl', city: 'Łódź' },
  policies: [
    { id: 'home', premium: '500', insurer: 'PZU' },
    { id: 'car', premium: '900', insurer: 'Warta' },
  ],
}
const [home, car] = opened.policies

// The three objects are typed, stored now and expected; each is spread over `opened`, so a field
// left out is unchanged. The last column holds the lost words. A new row that is stored already is
// compared field by field: premium '90' meets '95', so '95' stays and '90' is lost.
test.each<[string, object, object, object, string?]>([
  ['a field', { name: 'Ola' }, { phone: '602' }, { name: 'Ola', phone: '602' }],
  [
    'a field of a part',
    { contact: { ...opened.contact, city: 'Kielce' } },
    { contact: { email: 'b@x.pl', city: 'Łódź' } },
    { contact: { email: 'b@x.pl', city: 'Kielce' } },
  ],
  [
    'a row, where a colleague has changed it too and added another',
    { policies: [home, { ...car, premium: '950' }] },
    { policies: [home, { ...car, insurer: 'Uniqa' }, { id: 'life' }] },
    { policies: [home, { ...car, insurer: 'Uniqa', premium: '950' }, { id: 'life' }] },
  ],
  [
    'a new row and one taken out',
    { policies: [car, { id: 'travel', premium: '90' }] },
    { policies: [{ ...home, notes: '', claims: [] }, car] },
    { policies: [car, { id: 'travel', premium: '90' }] },
  ],
  [
    'nothing in a row that is gone by now',
    { policies: [home, { ...car, premium: '950' }] },
    { policies: [home] },
    { policies: [home] },
    '950',
  ],
  ['nothing where a colleague has typed another', { name: 'ola' }, { name: 'Ewa' }, { name: 'Ewa' }, 'ola'],
  ['what a colleague has typed too', { name: 'Ola' }, { name: 'Ola' }, { name: 'Ola' }],
  ['both notes', { notes: 'Ma psa' }, { notes: 'Ma kota' }, { notes: 'Ma kota\nMa psa' }],
  [
    'no row out of which a colleague has made something',
    { policies: [car] },
    { policies: [{ ...home, premium: '700' }, car] },
    { policies: [{ ...home, premium: '700' }, car] },
  ],
  [
    'a new row once, whose premium has been put right since it was stored',
    { policies: [home, car, { id: 'travel', premium: '90' }] },
    { policies: [home, car, { id: 'travel', premium: '95', soldBy: 'ewa' }] },
    { policies: [home, car, { id: 'travel', premium: '95', soldBy: 'ewa' }] },
    '90',
  ],
])('over the record as it is now lies %s', (_, typed, now, values, lost = '') => {
  // The part must survive JSON, which drops `undefined`; `typedPart` writes null instead.
  const kept = JSON.stringify(typedPart(opened, { ...opened, ...typed }))
  expect(withTypedPart(JSON.parse(kept), { ...opened, ...now })).toEqual({ values: { ...opened, ...values }, lost })
  // No case types a phone, so the opened one must not be kept.
  expect(kept).not.toContain('601')
})

test('a form of something new gets all its words back, though it opens with another day', () => {
  const kept = typedPart({ startDate: '2026-01-31', amount: '' }, { startDate: '2026-02-15', amount: '65' })
  const opensNow = { startDate: '2026-02-01', amount: '' }
  const typed = { startDate: '2026-02-15', amount: '65' }
  // Without `isNew` the day now shown would equal neither the replaced nor the typed one, so it
  // would stay and the typed day would be lost.
  expect(withTypedPart(kept, opensNow, { isNew: true })).toEqual({ values: typed, lost: '' })
})

test('what an earlier version has kept, without what it replaced, lies only where nothing stands', () => {
  const kept = { fields: { name: { value: 'Ola' }, notes: { value: 'Ma psa' }, policies: { rows: [{ id: 'home' }] } } }
  const now = { ...opened, name: 'Ewa', notes: '' }
  // With no `over`, the empty notes take the text and the filled name stays. The row has neither
  // `typed` nor `over`, so the stored policy is not removed.
  expect(withTypedPart(kept, now)).toEqual({ values: { ...now, notes: 'Ma psa' }, lost: 'Ola' })
})
