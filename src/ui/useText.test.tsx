import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test } from 'vitest'
import { addCatalogue, switchLanguage } from '@/core/texts/text'
import { useText } from './useText'

test('a screen follows a language switch, and falls back to Polish where a text is missing', () => {
  onTestFinished(() => switchLanguage('pl'))
  addCatalogue('en', { './app.json': { selectedCount: 'Selected: {{count}}' } })
  const { result } = renderHook(() => useText('app'))
  expect(result.current.t('selectedCount', { count: 2 })).toBe('Wybrano: 2')

  act(() => switchLanguage('en'))
  expect(result.current.language).toBe('en')
  expect(result.current.t('selectedCount', { count: 2 })).toBe('Selected: 2')
  expect(result.current.t('newClient')).toBe('Nowy Klient')
})
