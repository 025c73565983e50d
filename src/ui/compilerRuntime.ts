// The build has every compiled component remember through this, in place of `react/compiler-runtime`.
import * as runtime from 'react/compiler-runtime'

const { c: cacheOf } = runtime as unknown as { c: (size: number) => unknown[] }
const nothing = Symbol.for('react.memo_cache_sentinel')
/** The texts in what was drawn are of one language, whoever has asked for them. */
let drawing = {}

/** Whatever is drawn from now on is worded anew. What people have typed, chosen and opened stays. */
export function forgetDrawn(): void {
  drawing = {}
}

export function c(size: number): unknown[] {
  const cache = cacheOf(size + 1)
  if (cache[size] !== drawing) {
    cache.fill(nothing)
    cache[size] = drawing
  }
  return cache
}
