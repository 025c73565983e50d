/**
 * Rounds the rank down, without averaging: of ten values, 0.5 gives the fifth smallest.
 */
export function percentile(values: readonly number[], share: number): number {
  return values.toSorted((a, b) => a - b)[Math.floor((values.length - 1) * share)]
}
