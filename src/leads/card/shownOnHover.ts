/** For the actions of a `group/item`: out of the way for a mouse, always there for a finger and a keyboard. */
export const shownOnHover =
  'transition-opacity pointer-fine:opacity-0 group-hover/item:opacity-100! group-focus-within/item:opacity-100!'
