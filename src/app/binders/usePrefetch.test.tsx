import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { lazyPart } from '@/ui/lazyPart'
import type { Root } from '../root'
import { usePrefetch } from './usePrefetch'

const { fetched, binder } = vi.hoisted(() => {
  const fetched: string[] = []
  const binder = (name: string, when: (given: { root: Root }) => unknown = () => true) => ({
    name,
    when,
    file: { load: async () => fetched.push(name) },
  })
  return { fetched, binder }
})

vi.mock('./binderTables', () => ({
  viewTable: new Map([
    ['user_management', binder('user_management', ({ root }) => root.isAdmin)],
    ['diagram_editor', binder('diagram_editor')],
    ['list', binder('list')],
  ]),
  settingsBinders: [],
  cardBinders: [],
  windowBinders: [binder('sms', () => false)],
}))

lazyPart(async () => {
  fetched.push('tab')
  return () => null
})

test.each([
  [false, ['list', 'sms', 'tab']],
  [true, ['user_management', 'list', 'sms', 'tab']],
])(
  'with isAdmin %s the views that are open to him, all windows and their tabs are fetched ahead',
  async (isAdmin, names) => {
    fetched.length = 0
    renderHook(() => usePrefetch(true, { isAdmin } as Root))
    await vi.waitFor(() => expect(fetched).toEqual(names))
  },
)
