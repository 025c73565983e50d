import { act, cleanup, renderHook } from '@testing-library/react'
import { beforeEach, expect, test } from 'vitest'
import { endPage, signInAs } from '@/platform/fakeDevice'
import { forgetForms, keptForms } from '@/platform/keptForms'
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

test('no word reaches another record', () => {
  const form = open()
  form.type({ name: 'Ola' })
  form.turnTo('lis')
  expect(form.values()).toEqual(opened)
})
