import { expect, test } from 'vitest'
import { joined } from './joined'

test('parts with names of their own are joined; the compiler refuses a name that comes twice', () => {
  const [navigation, list] = [{ view: 'list' }, { searchTerm: '' }]
  expect(joined(navigation, list, { leads: [] })).toEqual({ view: 'list', searchTerm: '', leads: [] })
  // @ts-expect-error `view` comes twice
  joined(navigation, list, { view: 'calendar' })
})
