export interface Placement {
  side?: 'top' | 'right' | 'bottom' | 'left'
  align?: 'start' | 'center' | 'end'
}

/** What every floating list or panel hands to its positioner. */
export const floating = { className: 'z-popover outline-none', sideOffset: 4, collisionPadding: 8 }
