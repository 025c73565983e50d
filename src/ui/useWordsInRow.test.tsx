import { fireEvent, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import * as lostTexts from './lostTexts'
import { useWordsInRow } from './useWordsInRow'

function Form({ text, isSending = false }: { text: string; isSending?: boolean }) {
  useWordsInRow('Jan Sobol', text, isSending)
  return <button type="button" />
}

afterEach(() => vi.restoreAllMocks())

test.each([
  ['goes while he writes in it', {}, ['Jan Sobol', 'pół zdania']],
  ['goes because he has sent it', { isSending: true }, null],
  ['goes because he has pressed a button', { presses: true }, null],
])('of a row that %s its author gets back %j', (_case, { isSending, presses }: Record<string, boolean>, words) => {
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const row = render(<Form text="pół" />)
  row.rerender(<Form text="pół zdania" isSending={isSending} />)
  const now = vi.spyOn(performance, 'now').mockReturnValue(1e6)
  if (presses) {
    now.mockRestore()
    fireEvent.pointerDown(row.getByRole('button'))
  }
  row.unmount()
  expect(giveBack.mock.calls.filter(([, text]) => text)).toEqual(words ? [words] : [])
})
