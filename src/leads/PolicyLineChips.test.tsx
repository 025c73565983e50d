import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { PolicyLineChips } from './PolicyLineChips'

test('each chip names its category, its count and whether it has lapsed', () => {
  const policies = [{}, {}, { policyCategory: 'motor', endDate: '2020-01-01' }, { policyCategory: 'travel' }]
  render(<PolicyLineChips lead={{ id: 'a', policies }} onlyIds={['life', 'motor']} />)
  expect(screen.getAllByRole('img').map((chip) => chip.title)).toEqual(['Życie (2)', 'Komunikacja · nieaktywna'])
})
