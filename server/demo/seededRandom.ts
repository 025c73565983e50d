/** Chance that repeats itself: the same seed always gives the same sample office. Not for secrets. */
export interface Random {
  /** From 0 up to 1. */
  fraction(): number
  /** A whole number; both ends can come. */
  between(min: number, max: number): number
  /**
   * A probability of 0 never succeeds and 1 always does, as `fraction` stays below 1.
   */
  chance(probability: number): boolean
  pick<T>(items: readonly T[]): T
  weighted<T>(choices: readonly (readonly [item: T, weight: number])[]): T
  id(): string
}

const idCharacters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789']

export function seededRandom(seed: string): Random {
  // The state lives in this closure, so each generator runs its own sequence, whatever others
  // draw.
  let state = [...seed].reduce((hash, letter) => Math.imul(hash, 31) + letter.charCodeAt(0), 7)

  function fraction(): number {
    state = (state + 0x9e3779b9) | 0
    const stirred = Math.imul(state ^ (state >>> 16), 0x21f0aaad)
    const mixed = Math.imul(stirred ^ (stirred >>> 15), 0x735a2d97)
    // The shift by 0 makes the number unsigned; without it half of the results would be negative.
    return ((mixed ^ (mixed >>> 15)) >>> 0) / 2 ** 32
  }

  // Both 6 and 16 can come from `between(6, 16)`: a fraction of 0.5 gives 6 + floor(5.5) = 11.
  const between = (min: number, max: number) => min + Math.floor(fraction() * (max - min + 1))
  const pick = <T>(items: readonly T[]) => items[between(0, items.length - 1)]

  return {
    fraction,
    between,
    pick,
    chance: (probability) => fraction() < probability,
    weighted(choices) {
      // Walks along the weights until the remainder drops below zero: with weights 10 and 3, a
      // start of 11 passes the first and stops at the second.
      let rest = fraction() * choices.reduce((sum, [, weight]) => sum + weight, 0)
      return (choices.find(([, weight]) => (rest -= weight) < 0) ?? choices[0])[0]
    },
    id: () => Array.from({ length: 20 }, () => pick(idCharacters)).join(''),
  }
}
