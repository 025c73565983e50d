import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { useOpenedCard } from './useOpenedCard'

test.each([
  ['taken back gives way to', 'stara', 'od kolegi'],
  ['still differing stays beside', 'moja', 'moja'],
])("a sticky-note draft %s a colleague's change", (_case, typed, shown) => {
  const useCard = (stickyNote: string) => useOpenedCard('lead', withLeadDefaults({ id: 'lead', stickyNote }))
  const { result, rerender } = renderHook(useCard, { initialProps: 'stara' })
  act(() => result.current.setCurrentStickyNote('stara?'))
  act(() => result.current.setCurrentStickyNote(typed))

  rerender('od kolegi')
  expect(result.current.currentStickyNote).toBe(shown)
})
