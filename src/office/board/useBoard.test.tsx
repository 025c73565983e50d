import { act, renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { type BoardLists, saveBoard } from './boardDocument'
import { useBoard } from './useBoard'

const empty = { epics: [], tasks: [], staticNotes: [], lastChange: 1 }
vi.mock('@/ui/useLive', () => ({ useDocument: () => ({ record: empty, loading: false, error: null }) }))
vi.mock('@/ui/useIsOnline', () => ({ useIsOnline: () => true }))
vi.mock('./boardDocument', async (original) => ({ ...(await original<object>()), saveBoard: vi.fn() }))

test('what is changed while a save runs is saved behind it, also when the board is left', async () => {
  vi.useFakeTimers()
  const saved = { ...empty, replaced: [] }
  let answer!: (board: typeof saved) => void
  vi.mocked(saveBoard).mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const { result, unmount } = renderHook(() => useBoard({ uid: 'u', email: 'jan@biuro.pl', orgId: 'biuro' }))
  const addTopic = (id: number) =>
    act(() => result.current.board?.act(({ epics }) => ({ epics: [...epics, { id, title: '', desc: '' }] })))

  addTopic(1)
  await act(() => vi.runAllTimersAsync())
  addTopic(2)
  unmount()
  expect(saveBoard).toHaveBeenCalledTimes(1)
  answer(saved)
  await vi.runAllTimersAsync()
  const boards = vi.mocked(saveBoard).mock.calls.map((call) => (call.at(-1) as BoardLists).epics.map(({ id }) => id))
  expect(boards).toEqual([[1], [1, 2]])
})
