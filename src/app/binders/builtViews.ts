import { type ViewId, viewIds } from '@/core/views'

const files = Object.keys(import.meta.glob('../views/*.tsx'))

export function isViewBuilt(view: ViewId): boolean {
  return files.includes(`../views/${view}.tsx`)
}

/** Start, back and "return" lead here. */
export const homeView: ViewId = viewIds.find(isViewBuilt) ?? 'dashboard'

export function builtOrHome(view: ViewId): ViewId {
  return isViewBuilt(view) ? view : homeView
}
