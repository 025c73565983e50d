import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { SessionUser } from '@/core/records/user'
import { currentLanguage, switchLanguage } from '@/core/texts/text'
import { updateDocument } from '@/platform/database'
import { forgetOwnLanguage, setLanguage } from '@/platform/language'
import { useKeptLanguage } from './useKeptLanguage'

vi.mock('@/platform/database', async (original) => ({
  ...(await original<object>()),
  updateDocument: vi.fn(async () => {}),
}))

const person = (profile: Partial<SessionUser>) => ({ uid: 'ola', ...profile }) as SessionUser
const kept = () => vi.mocked(updateDocument).mock.calls.map(([, , change]) => change)

test('a language is kept when it was chosen, and goes with the person to a borrowed device', async () => {
  // Its owner has chosen it, and then signed out.
  await setLanguage('en')
  const lender = renderHook(() => useKeptLanguage(person({ uid: 'lender' }), true))
  expect(kept()).toEqual([{ language: 'en', isLanguageChosen: true }])
  lender.unmount()

  const { rerender, unmount } = renderHook((profile) => useKeptLanguage(person(profile), true), { initialProps: {} })
  expect(kept()).toHaveLength(1)
  rerender({ language: 'de', isLanguageChosen: true })
  await waitFor(() => expect(currentLanguage()).toBe('de'))

  await act(() => setLanguage('fr'))
  expect(kept().slice(1)).toEqual([{ language: 'fr', isLanguageChosen: true }])
  rerender({ language: 'de', isLanguageChosen: true })
  rerender({ language: 'fr', isLanguageChosen: true })
  unmount()
  expect([currentLanguage(), kept().length]).toEqual(['fr', 2])
  forgetOwnLanguage()
})

test('an older profile finds its way back from the language of a borrowed device', () => {
  vi.mocked(updateDocument).mockClear()
  switchLanguage('pl')
  renderHook(() => useKeptLanguage(person({ language: 'en' }), true))
  expect(kept()).toEqual([{ language: 'pl' }])
})
