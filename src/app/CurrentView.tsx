import { ErrorBoundary } from '@/ui/ErrorBoundary'
import { Loading } from '@/ui/Loading'
import { viewTable } from './binders/binderTables'
import { Bound } from './binders/Bound'
import type { BinderProps } from './root'

export function CurrentView({ root }: BinderProps) {
  const binder = viewTable.get(root.view)
  if (!binder?.when(root)) return null

  // A browser does not ask twice for code that it failed to fetch: only a new page does.
  const reloadIfUnfetched = () => binder.file.loaded ?? location.reload()

  return (
    <ErrorBoundary key={binder.name} logAs={`[${binder.name}] Render crash:`} onRetry={reloadIfUnfetched}>
      <Bound binder={binder} root={root} waiting={<Loading />} />
    </ErrorBoundary>
  )
}
