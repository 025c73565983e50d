// What `app` draws is found by folder: docs/frame.md.
import type { ComponentType } from 'react'
import type { ViewId } from '@/core/views'
import type { BinderProps, CardBinderProps, Root, StructureBinderProps, TeamBinderProps } from '../root'
import { type LazyModule, lazyModule } from './lazyModule'

interface BinderFile<Given> {
  default: ComponentType<Given>
}

/** `Given` is what its screen hands it: the root, and for a section of the card the card. */
export interface Binder<Given extends BinderProps = BinderProps> {
  name: string
  /** The folder it stands in, where its screen has several places. */
  place: string
  /** The number that its name begins with. */
  order: number
  file: LazyModule<BinderFile<Given>>
  /** From the `.when.ts` beside the binder. Without one it always holds. */
  when: (given: Given) => unknown
}

const conditions = import.meta.glob<(root: Root, given: BinderProps) => unknown>('../**/*.when.ts', {
  eager: true,
  import: 'default',
})
const files = import.meta.glob(['../{views,windows,background}/[a-z]*.tsx', '../**/[0-9]*.tsx', '!**/*.test.tsx'])

function bindersIn<Given extends BinderProps = BinderProps>(folder: string): Binder<Given>[] {
  const start = `../${folder}/`
  return Object.keys(files)
    .filter((path) => path.startsWith(start))
    .map((path) => {
      const [name, place = ''] = path.slice(start.length, -'.tsx'.length).split('/').toReversed()
      const condition = conditions[path.replace(/\.tsx$/, '.when.ts')]
      return {
        name,
        place,
        order: Number.parseInt(name) || 0,
        file: lazyModule(files[path] as () => Promise<BinderFile<Given>>),
        when: (given: Given) => !condition || condition(given.root, given),
      }
    })
    .toSorted((a, b) => a.order - b.order)
}

export const viewTable = new Map(bindersIn('views').map((binder) => [binder.name, binder]))
export const windowBinders = bindersIn('windows')
export const barBinders = bindersIn('bars')
export const homeBinders = bindersIn('home')
export const backgroundBinders = bindersIn('background')
export const cardBinders = bindersIn<CardBinderProps>('card')
export const settingsBinders = bindersIn('settings')
export const consoleBinders = bindersIn('console')
export const teamBinders = bindersIn<TeamBinderProps>('team')
export const structureBinders = bindersIn<StructureBinderProps>('structure')

/** Whether this person may see it. */
export function mayOpenView(root: Root, view: ViewId): boolean {
  return Boolean(viewTable.get(view)?.when({ root }))
}
