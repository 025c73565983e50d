import { useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { Loading } from '@/ui/Loading'
import { viewTable } from './binders/binderTables'
import { Bound } from './binders/Bound'
import type { BinderProps } from './root'

/** The trainer is always drawn in here. Its view only shows it. */
const frame = document.createElement('div')

/** A talk goes on while the person looks at other views. */
export function KeptTrainer({ root }: BinderProps) {
  const binder = viewTable.get('trener_ai')
  if (!binder || !root.trenerAiMounted) return null
  return createPortal(
    <ErrorBoundary logAs="[trener_ai] Render crash:">
      <Bound binder={binder} given={{ root }} waiting={<Loading />} />
    </ErrorBoundary>,
    frame,
  )
}

export function TrainerPlace() {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    place.current!.append(frame)
    return () => frame.remove()
  }, [])
  return <div ref={place} />
}
