import { createEvent, fireEvent, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import * as lostTexts from './lostTexts'
import { useWordsInRow } from './useWordsInRow'

function Form({ text, isSending = false }: { text: string; isSending?: boolean }) {
  useWordsInRow('Jan Sobol', text, isSending)
  return <button type="button" />
}

interface Case {
  isSending?: boolean
  press?: 'pointerDown' | 'keyDown'
}

/** So much later than any press before that none of them counts. */
let now = Date.now()

afterEach(() => vi.restoreAllMocks())

test.each<[string, Case, string[] | null]>([
  ['goes while he writes in it', {}, ['Jan Sobol', 'pół zdania']],
  ['goes because he has sent it', { isSending: true }, null],
  ['goes because he has pressed a button', { press: 'pointerDown' }, null],
  ['goes because he has pressed a button with the space bar', { press: 'keyDown' }, null],
])('of a row that %s its author gets back %j', (_case, { isSending, press }, words) => {
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const row = render(<Form text="pół" />)
  row.rerender(<Form text="pół zdania" isSending={isSending} />)
  vi.spyOn(performance, 'now').mockReturnValue((now += 1e6))
  if (press) {
    const button = row.getByRole('button')
    fireEvent(button, Object.defineProperty(createEvent[press](button, { key: ' ' }), 'timeStamp', { value: now }))
  }
  row.unmount()
  expect(giveBack.mock.calls.filter(([, text]) => text)).toEqual(words ? [words] : [])
})

test('a row that goes because its author was signed out leaves nothing on the device', () => {
  const row = render(<Form text="Ma chore serce" />)
  vi.spyOn(performance, 'now').mockReturnValue((now += 1e6))
  row.unmount()
  expect(Object.values(localStorage).join()).not.toContain('serce')
})
