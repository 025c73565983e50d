import type { ReactNode } from 'react'
import { ErrorBoundary } from '@/ui/ErrorBoundary'
import type { GuestPiece } from '@/ui/guestPiece'
import type { BinderProps } from '../root'
import type { Binder } from './binderTables'
import { Bound } from './Bound'

/** The binders of a screen that sorts what they draw among its own pieces. */
export function guestPieces<Given extends BinderProps>(
  binders: readonly Binder<Given>[],
  given: Given,
  waiting?: ReactNode,
): GuestPiece[] {
  return binders
    .filter((binder) => binder.when(given))
    .map((binder) => ({
      place: binder.place,
      order: binder.order,
      node: (
        <ErrorBoundary key={binder.name} logAs={`[${binder.place}/${binder.name}] Render crash:`}>
          <Bound binder={binder} given={given} waiting={waiting} />
        </ErrorBoundary>
      ),
    }))
}
