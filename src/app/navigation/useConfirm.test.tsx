import { act, renderHook } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useConfirm } from './useConfirm'

test('questions asked at once are put one after the other, and each gets its own answer', () => {
  const { result } = renderHook(useConfirm)
  const answers: string[] = []
  const ask = (name: string) =>
    result.current.requestConfirm(
      name,
      () => answers.push(`${name}: tak`),
      'question',
      () => answers.push(`${name}: nie`),
    )
  act(() => ['A', 'B', 'C'].forEach(ask))

  act(() => void result.current.confirmDialog?.onConfirm())
  expect(result.current.confirmDialog?.message).toBe('B')
  act(() => void result.current.confirmDialog?.onCancel?.())
  act(() => void result.current.confirmDialog?.onConfirm())

  expect(answers).toEqual(['A: tak', 'B: nie', 'C: tak'])
  expect(result.current.confirmDialog).toBeUndefined()
})

test('an answer may ask the next question', () => {
  const { result } = renderHook(useConfirm)
  const { requestConfirm } = result.current
  act(() => requestConfirm('Usunąć?', () => requestConfirm('Na pewno?', () => {})))
  act(() => void result.current.confirmDialog?.onConfirm())
  expect(result.current.confirmDialog?.message).toBe('Na pewno?')
})

test.each([
  ['Kolizja terminów o 10:00', () => {}, ['Zamień istniejący', 'Dodaj jako drugi', 'Anuluj wszystko']],
  ['Usunąć klienta Kolizja sp. z o.o.?', undefined, ['Tak, potwierdzam', undefined, 'Anuluj']],
])('the answers to "%s"', (message, onAlternative, labels) => {
  const { result } = renderHook(useConfirm)
  act(() => result.current.requestConfirm(message, () => {}, 'question', undefined, onAlternative))
  const { confirmLabel, alternativeLabel, cancelLabel } = result.current.confirmDialog!
  expect([confirmLabel, alternativeLabel, cancelLabel]).toEqual(labels)
})
