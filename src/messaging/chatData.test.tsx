import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { where } from '@/core/database/documents'
import { listenList } from '@/platform/database'
import { isTypingIn, useTypingStatuses } from './chatData'

vi.mock('@/platform/database', () => ({ db: {}, where, listenList: vi.fn(() => () => {}) }))

test('I see who is typing to me, however my address is written', () => {
  const { result } = renderHook(() => useTypingStatuses('Ja@biuro.pl'))
  const [, , constraints, deliver] = vi.mocked(listenList).mock.calls[0]
  expect(constraints).toEqual([where('to', '==', 'ja@biuro.pl')])

  const updatedAt = new Date(0).toISOString()
  const records = ['ewa', 'jan'].map((id) => ({ id, from: `${id}@biuro.pl`, isTyping: id === 'ewa', updatedAt }))
  act(() => deliver({ records, changes: [], isComplete: true, fromCache: false, hasPendingWrites: false }))
  expect(['Ewa@biuro.pl', 'jan@biuro.pl'].map((email) => isTypingIn(result.current, email, 0))).toEqual([true, false])
})
