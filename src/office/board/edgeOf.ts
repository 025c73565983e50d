/** A straight line down the left side of a card, which its round corners cut off. */
export function edgeOf(color: string) {
  return { backgroundImage: `linear-gradient(to right, ${color} 3px, transparent 3px)` }
}
