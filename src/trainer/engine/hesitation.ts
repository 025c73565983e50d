// Finds drawn-out "eee" and "yyy" in the sound, because a written transcript leaves them out.
import { ramkaMs } from './sound'

export interface Wahania {
  liczba: number
  /** When they began, in milliseconds. */
  czasy: number[]
}

/**
 * Frames must come in the order of time and from one speaker, since each is compared with the one
 * before it.
 */
export interface WykrywaczWahan {
  dodajRamke(ramka: Float32Array, czas: number): void
  wynik(): Wahania
}

interface CechyRamki {
  rms: number
  /** Zero crossings a sample. */
  zcr: number
  /** How the energy spreads over the bands, whatever the loudness. */
  ksztalt: number[]
}

/**
 * 20 ms at 16 kHz.
 */
const frameSamples = 320
/**
 * The next power of two above 320, as the transform needs; the rest stays zero. At 16 kHz the bins
 * lie 31.25 Hz apart.
 */
const transformSize = 512
const bandCount = 18

/** About 100 Hz to 4 kHz, each band wider than the one below it. */
const pasmaFft = Array.from({ length: bandCount + 1 }, (_, edge) => Math.round(3.2 * 40 ** (edge / bandCount)))
/**
 * Fades both ends of a frame to zero. A hard edge would smear energy over all the bands and hide
 * how steady the sound is.
 */
const oknoHann = Array.from(
  { length: frameSamples },
  (_, n) => 0.5 - 0.5 * Math.cos((2 * Math.PI * n) / (frameSamples - 1)),
)

/** A forward transform in place. The length is a power of two. */
export function fftWMiejscu(re: Float64Array, im: Float64Array): void {
  const length = re.length
  // Puts the samples in bit-reversed order, which the passes below rely on. `mirrored` is `place`
  // with its bits reversed: with a length of 8, place 3 (011) goes with 6 (110).
  for (let place = 1, mirrored = 0; place < length; place++) {
    let bit = length >> 1
    for (; mirrored & bit; bit >>= 1) mirrored ^= bit
    mirrored ^= bit
    // Swaps a pair once; a second swap would undo the first.
    if (place >= mirrored) continue
    ;[re[place], re[mirrored]] = [re[mirrored], re[place]]
    ;[im[place], im[mirrored]] = [im[mirrored], im[place]]
  }
  // Joins transforms of half the size into whole ones, from pairs up to the full length: nine
  // passes for 512.
  for (let size = 2; size <= length; size *= 2) {
    const [stepRe, stepIm] = [Math.cos((2 * Math.PI) / size), -Math.sin((2 * Math.PI) / size)]
    for (let block = 0; block < length; block += size) combine(re, im, block, size / 2, stepRe, stepIm)
  }
}

function combine(re: Float64Array, im: Float64Array, from: number, half: number, stepRe: number, stepIm: number) {
  let [turnRe, turnIm] = [1, 0]
  for (let low = from; low < from + half; low++) {
    const high = low + half
    // Both products are taken before `re[high]` is overwritten, and the upper half is written
    // before the lower, whose old value it needs.
    const highRe = re[high] * turnRe - im[high] * turnIm
    const highIm = re[high] * turnIm + im[high] * turnRe
    re[high] = re[low] - highRe
    im[high] = im[low] - highIm
    re[low] += highRe
    im[low] += highIm
    // Held back because the next line still needs the old `turnRe`.
    const nextRe = turnRe * stepRe - turnIm * stepIm
    turnIm = turnRe * stepIm + turnIm * stepRe
    turnRe = nextRe
  }
}

/**
 * A longer frame is cut at 320 samples and a shorter one is filled up with zeros. Loudness and
 * crossings are taken from the samples before the window is applied.
 */
export function cechyRamki(frame: Float32Array): CechyRamki {
  const count = Math.min(frame.length, frameSamples)
  const re = new Float64Array(transformSize)
  const im = new Float64Array(transformSize)
  let [energy, crossings] = [0, 0]
  for (let n = 0; n < count; n++) {
    re[n] = frame[n] * oknoHann[n]
    energy += frame[n] ** 2
    if (n > 0 && frame[n] >= 0 !== frame[n - 1] >= 0) crossings++
  }
  fftWMiejscu(re, im)

  const bands = Array.from({ length: bandCount }, (_, band) => {
    // Keeps the logarithm finite in digital silence.
    let sum = 1e-10
    // At least one bin to a band. The lowest edges are 3, 4, 5, 6 and 7; with more bands two of
    // them could round to the same number.
    const end = Math.max(pasmaFft[band + 1], pasmaFft[band] + 1)
    for (let bin = pasmaFft[band]; bin < end; bin++) sum += re[bin] ** 2 + im[bin] ** 2
    return Math.log(sum)
  })
  // Loudness adds the same amount to the logarithm of each band, about 1.39 when the amplitude
  // doubles. Without the mean only the shape is left.
  const mean = bands.reduce((sum, value) => sum + value, 0) / bandCount
  return {
    rms: Math.sqrt(energy / (count || 1)),
    zcr: crossings / (count || 1),
    ksztalt: bands.map((value) => value - mean),
  }
}

const shortestMs = 360
const longestMs = 2500
const steadyShare = 0.85
const mostChange = 0.5

interface Candidate {
  start: number
  end: number
  gap: number
  steady: number
  unsteady: number
}

/**
 * `end` is the time at which the last steady frame began, so its own length is added: 18 frames of
 * 20 ms give 340 + 20 = 360, just enough.
 */
const lengthOf = ({ start, end }: Candidate) => end - start + ramkaMs
const shareOf = ({ steady, unsteady }: Candidate) => steady / (steady + unsteady)

export function utworzWykrywaczWahan(): WykrywaczWahan {
  const found: number[] = []
  let previous: CechyRamki | undefined
  let peak = 0.02
  let candidate: Candidate | undefined

  function close() {
    if (!candidate) return
    const length = lengthOf(candidate)
    if (length >= shortestMs && length <= longestMs && shareOf(candidate) >= steadyShare) found.push(candidate.start)
    candidate = undefined
  }

  // Changes `previous` and `peak`, so it must run exactly once for a frame, voiced or not.
  function isSteady(frame: Float32Array): boolean {
    const features = cechyRamki(frame)
    const before = previous
    previous = features
    // The peak fades by a thousandth a frame and halves in about 14 seconds, so one loud moment
    // doesn't rule out quieter speech for long.
    peak = Math.max(peak * 0.999, features.rms)
    // The fixed floor decides up to a peak of 0.05; at 0.2 a frame needs more than 0.016. Hiss
    // crosses zero too often to pass the last test.
    const isVoiced = features.rms > 0.004 && features.rms > 0.08 * peak && features.zcr < 0.25
    if (!isVoiced || !before) return false
    const change = features.ksztalt.reduce((sum, value, band) => sum + Math.abs(value - before.ksztalt[band]), 0)
    return change / bandCount < mostChange
  }

  // A sound that is long enough ends at its first unsteady frame. A shorter one may bridge a
  // single frame, if at least six steady ones came before it: 6 of 7 is 0.857, 5 of 6 is 0.833.
  function breakOff() {
    if (!candidate) return
    if (lengthOf(candidate) >= shortestMs) return close()
    candidate.unsteady++
    candidate.gap++
    // Too short to count.
    if (candidate.gap > 1 || shareOf(candidate) < steadyShare) candidate = undefined
  }

  return {
    dodajRamke(frame, time) {
      if (!isSteady(frame)) return breakOff()
      candidate ??= { start: time, end: time, gap: 0, steady: 0, unsteady: 0 }
      candidate.end = time
      candidate.gap = 0
      candidate.steady++
    },
    wynik() {
      // A sound that is still going on is judged by its length so far, and a later frame starts a
      // new candidate.
      close()
      return { liczba: found.length, czasy: [...found] }
    },
  }
}
