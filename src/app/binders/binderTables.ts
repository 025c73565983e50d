// Views, windows, bars, panels of the home screen and background work are found by folder: docs/frame.md.
import type { ComponentType } from 'react'
import type { ViewId } from '@/core/views'
import type { BinderProps, Root } from '../root'
import { type LazyModule, lazyModule } from './lazyModule'

type Condition = (root: Root) => unknown
type BinderFile = { default: ComponentType<BinderProps> }

export interface Binder {
  name: string
  file: LazyModule<BinderFile>
  /** From the `.when.ts` beside the binder. Without one it always holds. */
  when: Condition
}

const conditions = import.meta.glob<Condition>('../{views,windows,bars,home,background}/*.when.ts', {
  eager: true,
  import: 'default',
})
const files = import.meta.glob<BinderFile>([
  '../{views,windows,background}/[a-z]*.tsx',
  '../{bars,home}/[0-9]*.tsx',
  '!**/*.test.tsx',
])

function bindersIn(folder: string): Binder[] {
  const start = `../${folder}/`
  return Object.keys(files)
    .filter((path) => path.startsWith(start))
    .toSorted()
    .map((path) => ({
      name: path.slice(start.length, -'.tsx'.length),
      file: lazyModule(files[path]),
      when: conditions[path.replace(/\.tsx$/, '.when.ts')] ?? (() => true),
    }))
}

export const viewTable = new Map(bindersIn('views').map((binder) => [binder.name, binder]))
export const windowBinders = bindersIn('windows')
export const barBinders = bindersIn('bars')
export const homeBinders = bindersIn('home')
export const backgroundBinders = bindersIn('background')

/** Whether the view is built and this person may see it. */
export function mayOpenView(root: Root, view: ViewId): boolean {
  return Boolean(viewTable.get(view)?.when(root))
}

/** By the name of its binder: a button that opens a window shows only once that is there. */
export function isWindowBuilt(name: string): boolean {
  return windowBinders.some((binder) => binder.name === name)
}
