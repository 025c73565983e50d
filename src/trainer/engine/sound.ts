// Sound as the engine works on it: frames of 20 ms at 16 kHz.

export const probkowanie = 16_000
export const ramkaMs = 20

/** The mean of the samples that fall together, which also keeps higher tones from folding back. */
export function przeprobkujDo16k(samples: Float32Array, rate: number): Float32Array {
  if (rate === probkowanie) return samples
  const ratio = rate / probkowanie
  return Float32Array.from({ length: Math.floor(samples.length / ratio) }, (_, place) => {
    const from = Math.floor(place * ratio)
    const to = Math.min(samples.length, Math.floor((place + 1) * ratio))
    if (from >= to) return samples[from] ?? 0
    let sum = 0
    for (let n = from; n < to; n++) sum += samples[n]
    return sum / (to - from)
  })
}

export function doPcm16(samples: Float32Array): Int16Array {
  return Int16Array.from(samples, (sample) => {
    const clamped = Math.max(-1, Math.min(1, sample))
    return Math.trunc(clamped * (clamped < 0 ? 32_768 : 32_767))
  })
}

/** The root mean square: how loud it is, from 0 to 1. */
export function energiaRamki(samples: Float32Array): number {
  let sum = 0
  for (const sample of samples) sum += sample * sample
  return samples.length > 0 ? Math.sqrt(sum / samples.length) : 0
}
