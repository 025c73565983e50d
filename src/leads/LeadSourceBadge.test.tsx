import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { LeadSourceBadge } from './LeadSourceBadge'

test.each([
  ['  ', 'Ręcznie'],
  ['Formularz', 'WWW'],
  ['Formularz z targów', 'Formularz z targów'],
  ['Import (Excel)', 'Import'],
  ['GIEŁDA KELVO', 'Giełda KELVO'],
])('the source "%s" shows as %s', (source, text) => {
  expect(render(<LeadSourceBadge source={source} />).container.textContent).toBe(text)
})
