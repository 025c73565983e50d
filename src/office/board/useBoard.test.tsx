import { act, render, renderHook } from '@testing-library/react'
import { Activity } from 'react'
import { expect, test, vi } from 'vitest'
import { setAiToast } from '@/ui/aiToast'
import { type BoardLists, saveBoard } from './boardDocument'
import { useBoard } from './useBoard'

const empty = { epics: [], tasks: [], staticNotes: [], lastChange: 1 }
vi.mock('@/ui/useLive', () => ({ useDocument: () => ({ record: empty, loading: false, error: null }) }))
vi.mock('@/ui/aiToast')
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

test('a board that only waited hidden saves nothing again, and tells once what it has replaced', async () => {
  vi.useFakeTimers()
  vi.mocked(saveBoard).mockReset()
  vi.mocked(saveBoard).mockImplementation(async (_db, _user, _known, lists) => ({
    ...{ ...empty, ...lists, lastChange: 2 },
    replaced: ['Zadzwonić'],
  }))
  let board: ReturnType<typeof useBoard>['board'] = null
  function Board() {
    board = useBoard({ uid: 'u', email: 'jan@biuro.pl', orgId: 'biuro' }).board
    return null
  }
  const screen = (mode: 'visible' | 'hidden') => (
    <Activity mode={mode}>
      <Board />
    </Activity>
  )
  const { rerender } = render(screen('visible'))
  const addTopic = (id: number) =>
    act(() => board?.type(({ epics }) => ({ epics: [...epics, { id, title: '', desc: '' }] })))

  addTopic(1)
  await act(() => vi.runAllTimersAsync())
  expect(setAiToast).toHaveBeenCalledTimes(1)
  addTopic(2)
  for (const mode of ['hidden', 'visible'] as const) {
    rerender(screen(mode))
    await act(() => vi.runAllTimersAsync())
  }
  expect(saveBoard).toHaveBeenCalledTimes(2)
  expect(setAiToast).toHaveBeenCalledTimes(2)
})
