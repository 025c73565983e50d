import { ErrorBoundary } from '@/ui/ErrorBoundary'
import type { BinderProps } from '../root'
import type { Binder } from './binderTables'
import { Bound } from './Bound'

interface Props extends BinderProps {
  of: readonly Binder[]
  onFailure?: () => void
}

/** Draws every binder whose condition holds. One that fails leaves the others standing. */
export function Binders({ of: binders, root, onFailure }: Props) {
  return binders
    .filter((binder) => binder.when({ root }))
    .map((binder) => (
      <ErrorBoundary key={binder.name} silent logAs={`[${binder.name}] Render crash:`} onFailure={onFailure}>
        <Bound binder={binder} given={{ root }} />
      </ErrorBoundary>
    ))
}
