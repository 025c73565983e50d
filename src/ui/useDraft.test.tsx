import { act, cleanup, renderHook } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { endPage, signInAs } from '@/platform/fakeDevice'
import { forgetForms, keptForms } from '@/platform/keptForms'
import * as lostTexts from './lostTexts'
import { hasUnsavedDraft } from './unsavedDraft'
import { useDraft } from './useDraft'

const opened = { name: 'Anna', phone: '601' }
type Form = typeof opened

beforeEach(() => {
  signInAs('ewa')
  forgetForms('ewa')
})

function open(form: Partial<Form> = {}, recordId = 'sobol', findStored: (id: string) => unknown = () => false) {
  const page = renderHook(
    (props: { recordId: string; opened: Form }) => useDraft('sale', props.recordId, props.opened, { findStored }),
    { initialProps: { recordId, opened: { ...opened, ...form } } },
  )
  return {
    values: () => page.result.current[0],
    draft: () => page.result.current[2],
    type: (typed: Partial<Form>) => act(() => page.result.current[1]((old) => ({ ...old, ...typed }))),
    store: (form: Partial<Form>) => page.rerender({ recordId, opened: { ...opened, ...form } }),
    turnTo: (other: string) => page.rerender({ recordId: other, opened }),
  }
}

test('what is typed is asked about until it is stored', () => {
  const form = open()
  expect(hasUnsavedDraft()).toBe(false)
  form.type({ name: 'Ola' })
  expect(hasUnsavedDraft()).toBe(true)
  form.store({ phone: '602' })
  expect([form.values(), hasUnsavedDraft()]).toEqual([{ name: 'Ola', phone: '601' }, true])
  form.store({ name: 'Ola', phone: '602' })
  expect([form.values(), hasUnsavedDraft()]).toEqual([{ name: 'Ola', phone: '602' }, false])
  form.store({ name: 'Ewa' })
  expect(form.values().name).toBe('Ewa')
})

test.each<[string, Partial<Form>, Partial<Form>, boolean]>([
  ['stands over the record as it is by then', { phone: '602' }, { name: 'Ola', phone: '602' }, true],
  ['wins where a colleague has changed the same', { name: 'Ewa' }, { name: 'Ola' }, true],
  ['goes where it was stored meanwhile', { name: 'Ola', phone: '603' }, { name: 'Ola', phone: '603' }, false],
])('what a phone has broken off %s', (_, now, expected, isTyped) => {
  open().type({ name: 'Ola' })
  endPage()
  const form = open(now)
  expect([form.values(), form.draft().isTyped]).toEqual([{ ...opened, ...expected }, isTyped])
})

test('it is given back to its author and for its record alone, and not once the form was closed', () => {
  open().type({ name: 'Ola' })
  endPage()
  expect(open({}, 'lis').values()).toEqual(opened)
  endPage()
  signInAs('jan')
  expect(open().values()).toEqual(opened)
  endPage()
  signInAs('ewa')
  expect(open().values().name).toBe('Ola')
  cleanup()
  expect([open().values(), keptForms('ewa')]).toEqual([opened, []])
})

test('a record that is there already, though its page has not heard so, is not made twice', async () => {
  const first = open()
  first.type({ name: 'Ola' })
  const { id } = first.draft()
  endPage()
  const next = await act(async () => open({}, 'sobol', async (asked) => asked === id))
  expect(next.values()).toEqual(opened)
  expect(next.draft().id).not.toBe(id)
})

test('what others have changed since stays, and he can copy his words', () => {
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const edit = (now: Form) => renderHook(() => useDraft('leadEdit', 'sobol', () => now, { about: 'Anna' })).result
  const typing = edit(opened)
  act(() => typing.current[1]({ name: 'Ola', phone: '60' }))
  endPage()
  const next = edit({ ...opened, phone: '602' })
  expect(next.current[0]).toEqual({ name: 'Ola', phone: '602' })
  expect(giveBack.mock.calls).toEqual([['Anna', '60']])
  endPage()
  expect([edit({ ...opened, phone: '602' }).current[0].name, giveBack.mock.calls.length]).toEqual(['Ola', 1])
  giveBack.mockRestore()
})

test('a figure that follows from his words, which stay, is not given back', () => {
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const reckonAnew = ({ price }: { price: string }) => ({ price, sum: price })
  const edit = (sum: string) =>
    renderHook(() => useDraft('leadEdit', 'sobol', () => ({ price: '65', sum }), { reckonAnew })).result
  const typing = edit('65')
  act(() => typing.current[1]({ price: '70', sum: '70' }))
  endPage()
  expect([edit('75').current[0], giveBack.mock.calls]).toEqual([{ price: '70', sum: '70' }, []])
  giveBack.mockRestore()
})

test.each([
  ['with a record of its own once the other has stored it', true],
  ['as it was once the other has left it', false],
])('of two pages with one form, the second goes on %s', async (_, isStored) => {
  const first = open({}, 'sobol', async () => isStored)
  first.type({ name: 'Ola' })
  const { id } = first.draft()
  forgetForms('ewa')
  await act(async () => void dispatchEvent(new StorageEvent('storage', { key: 'kelvo_form_draft_ewa sale:sobol' })))
  expect([first.values().name, first.draft().id === id, keptForms('ewa')]).toEqual(['Ola', !isStored, ['sale:sobol']])
})

test('a day that the form has put in by itself is that on which it was begun', () => {
  vi.useFakeTimers({ now: new Date('2026-01-31T22:00'), toFake: ['Date'] })
  const edit = () =>
    renderHook(() => useDraft('sale', 'sobol', (_, begunAt) => ({ day: begunAt.toDateString(), amount: '' }))).result
  const typing = edit()
  act(() => typing.current[1]((form) => ({ ...form, amount: '65' })))
  endPage()
  vi.setSystemTime(new Date('2026-02-01T08:00'))
  expect(edit().current[0]).toEqual({ day: 'Sat Jan 31 2026', amount: '65' })
})

test('no word reaches another record', () => {
  const form = open()
  form.type({ name: 'Ola' })
  form.turnTo('lis')
  expect(form.values()).toEqual(opened)
})
