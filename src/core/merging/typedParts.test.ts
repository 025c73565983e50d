import { expect, test } from 'vitest'
import { typedPart, withTypedPart } from './typedParts'

const opened = {
  name: 'Anna',
  phone: '601',
  contact: { email: 'a@x.pl', city: 'Łódź' },
  policies: [
    { id: 'home', premium: '500', insurer: 'PZU' },
    { id: 'car', premium: '900', insurer: 'Warta' },
  ],
}
const [home, car] = opened.policies

test.each<[string, object, object, object]>([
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
    {},
    { policies: [car, { id: 'travel', premium: '90' }] },
  ],
  [
    'a row that is gone by now',
    { policies: [home, { ...car, premium: '950' }] },
    { policies: [home] },
    { policies: [home] },
  ],
])('what was typed lies over the record as it is now: %s', (_, typed, now, expected) => {
  const kept = JSON.stringify(typedPart(opened, { ...opened, ...typed }))
  expect(withTypedPart(JSON.parse(kept), { ...opened, ...now })).toEqual({ ...opened, ...expected })
  expect(kept).not.toContain('601')
})
