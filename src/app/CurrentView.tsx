import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { Loading } from '@/ui/Loading'
import { viewTable } from './binders/binderTables'
import { Bound } from './binders/Bound'
import { TrainerPlace } from './KeptTrainer'
import type { BinderProps } from './root'

export function CurrentView({ root }: BinderProps) {
  const binder = viewTable.get(root.view)
  if (!binder?.when({ root })) return null
  if (root.view === 'trener_ai') return <TrainerPlace />

  return (
    <ErrorBoundary key={binder.name} logAs={`[${binder.name}] Render crash:`}>
      <Bound binder={binder} given={{ root }} waiting={<Loading />} />
    </ErrorBoundary>
  )
}
