import type { ReactNode } from 'react'
import type { BinderProps } from '../root'
import type { Binder } from './binderTables'
import { useLoaded } from './lazyModule'

interface Props<Given extends BinderProps> {
  binder: Binder<Given>
  given: Given
  /** Stands in while the binder's code is on its way. */
  waiting?: ReactNode
}

export function Bound<Given extends BinderProps>({ binder, given, waiting }: Props<Given>) {
  const file = useLoaded(binder.file)
  return file ? <file.default {...given} /> : waiting
}
