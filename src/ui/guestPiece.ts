import type { ReactNode } from 'react'

interface Piece {
  /** Lowest first. */
  order: number
  node: ReactNode
}

/** A part of a screen that another subsystem brings. The screen shows it among its own. */
export interface GuestPiece extends Piece {
  /** Which tab, column or the like of the screen it belongs to. */
  place: string
}

export function inOneOrder(own: readonly Piece[], guests: readonly Piece[]): ReactNode[] {
  return [...own, ...guests].toSorted((a, b) => a.order - b.order).map(({ node }) => node)
}
