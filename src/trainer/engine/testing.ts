// Real speech for the engine's tests, made once with espeak-ng, and a stand-in that writes it out.
import { readFileSync } from 'node:fs'
import { doPcm16, energiaRamki, probkowanie, przeprobkujDo16k, ramkaMs } from './sound'
import { zakodujWav } from './wav'

export const rate = 48_000
const blockSamples = (rate * ramkaMs) / 1000

const texts = {
  klient: 'Mam kredyt na mieszkanie i dwoje małych dzieci.',
  agent: 'Jak wyglądałby wasz budżet, gdyby zabrakło jednej pensji?',
  rozumiem: 'Rozumiem.',
  wahanie: '',
}
export type Clip = keyof typeof texts

function samplesOf(wav: Uint8Array): Float32Array {
  const view = new DataView(wav.buffer, wav.byteOffset + 44, wav.byteLength - 44)
  return Float32Array.from({ length: view.byteLength / 2 }, (_, place) => view.getInt16(place * 2, true) / 32_768)
}

const clips = Object.fromEntries(
  Object.keys(texts).map((name) => [name, samplesOf(readFileSync(new URL(`sounds/${name}.wav`, import.meta.url)))]),
) as Record<Clip, Float32Array>

export function lengthOf(clip: Clip): number {
  return (clips[clip].length / probkowanie) * 1000
}

interface Heard {
  clip: Clip
  at: number
  /** An echo is quieter. */
  gain?: number
}

/** The same pseudo-random hiss in every run. */
function hiss(): () => number {
  let state = 1
  return () => {
    state = (state * 48_271) % 2_147_483_647
    return state / 1_073_741_823.5 - 1
  }
}

/** Blocks of 20 ms at 48 kHz, as the collector hands them over. */
export function* soundOf(heard: readonly Heard[], lengthMs: number, noise = 0.002) {
  const next = hiss()
  for (let time = 0; time < lengthMs; time += ramkaMs) {
    const block = Float32Array.from({ length: blockSamples }, (_, place) => {
      const now = time + (place * 1000) / rate
      return heard.reduce((sum, { clip, at, gain = 1 }) => {
        const sample = clips[clip][Math.floor(((now - at) * probkowanie) / 1000)]
        return sum + (sample ?? 0) * gain
      }, next() * noise)
    })
    yield { block, time }
  }
}

/** A recording of it. */
export function wavOf(heard: readonly Heard[], lengthMs: number): Uint8Array {
  return zakodujWav([...soundOf(heard, lengthMs)].map(({ block }) => doPcm16(przeprobkujDo16k(block, rate))))
}

/** How loud it is from one hundredth of a second to the next. */
function shapeOf(samples: Float32Array): number[] {
  const step = probkowanie / 100
  return Array.from({ length: Math.floor(samples.length / step) }, (_, place) =>
    energiaRamki(samples.subarray(place * step, (place + 1) * step)),
  )
}

function likeness(heard: readonly number[], clip: readonly number[], shift: number): number {
  let [together, ofHeard, ofClip] = [0, 0, 0]
  for (const [place, value] of clip.entries()) {
    const other = heard[place + shift] ?? 0
    together += value * other
    ofHeard += other ** 2
    ofClip += value ** 2
  }
  return together / (Math.sqrt(ofHeard * ofClip) || 1)
}

/** Knows the clips by the rise and fall of their loudness. What is cut or mixed up is not recognised. */
export async function writeOut(wav: Uint8Array): Promise<string> {
  const heard = shapeOf(samplesOf(wav))
  const found = (['klient', 'agent', 'rozumiem'] as const).flatMap((name) => {
    const clip = shapeOf(clips[name])
    const shifts = heard.map((_, shift) => ({ name, shift, score: likeness(heard, clip, shift) }))
    const best = shifts.toSorted((a, b) => b.score - a.score)[0]
    return best && best.score > 0.99 ? [best] : []
  })
  return found
    .toSorted((a, b) => a.shift - b.shift)
    .map(({ name }) => texts[name])
    .join(' ')
}
