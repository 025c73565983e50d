import { Mic } from 'lucide-react'
import { useLayoutEffect, useRef } from 'react'
import { createPortal } from 'react-dom'
import { Button } from '@/ui/Button'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'
import { AccountBar } from './bars/AccountBar'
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

/** Stands above every other screen while the microphone is on, and leads back. */
export function TrainerSign({ root: { view, trainerHears, handleViewChange } }: BinderProps) {
  const { t } = useText('trenerAI')
  if (trainerHears === null || view === 'trener_ai') return null
  return (
    <AccountBar icon={Mic} tone="danger" caption={t('listensOn')} name={trainerHears || t('withoutClient')}>
      <Button onClick={() => handleViewChange('trener_ai')}>{t('backToTrainer')}</Button>
    </AccountBar>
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
