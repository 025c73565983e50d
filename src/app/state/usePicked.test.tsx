import { renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { usePicked } from './usePicked'

test('the picked values stay one object until one of them changes', () => {
  const first = { view: 'list', newNote: '', searchTerm: '' }
  const { result, rerender } = renderHook((root) => usePicked(root, ['view', 'newNote']), { initialProps: first })
  const picked = result.current

  rerender({ ...first, searchTerm: 'Jan' })
  expect(result.current).toBe(picked)
  rerender({ ...first, newNote: 'a' })
  expect(result.current).toEqual({ view: 'list', newNote: 'a' })
})
