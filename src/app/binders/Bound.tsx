import type { ReactNode } from 'react'
import type { BinderProps } from '../root'
import type { Binder } from './binderTables'
import { useLoaded } from './lazyModule'

interface Props extends BinderProps {
  binder: Binder
  /** Stands in while the binder's code is on its way. */
  waiting?: ReactNode
}

export function Bound({ binder, root, waiting }: Props) {
  const file = useLoaded(binder.file)
  return file ? <file.default root={root} /> : waiting
}
