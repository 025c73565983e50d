// Cuts one channel into what was said, so that only speech is sent away.
import { ramkaMs } from './sound'

/** Milliseconds since the listener started. */
export interface Wypowiedz {
  start: number
  koniec: number
}

/** What is sent to be written out. Short utterances are joined. */
export interface FragmentMowy {
  start: number
  ramki: Int16Array[]
  /** How much of it is speech. */
  mowaMs: number
  /** Where its last speech ends. */
  ostatniaMowa?: number
}

export interface Cietnik {
  /** Gives a segment when one is finished. */
  dodajRamke(ramka: Int16Array, energia: number, czas: number): FragmentMowy | undefined
  dokoncz(): FragmentMowy | undefined
  /** Those that have ended, and the one that goes on. */
  wypowiedzi(): Wypowiedz[]
}

const onsetFrames = 3
const preRollFrames = 15
const pauseFrames = 40
const warmUpFrames = 9
const noiseFactor = 3.2
const quietestSpeech = 0.006
/** A segment with so much speech goes out at the next pause; one with less waits for more. */
const enoughSpeechMs = 2000
const leastSpeechMs = 300
const longestWaitMs = 4000
const longSegmentMs = 40_000
const longestSegmentMs = 55_000

export function utworzCietnik(): Cietnik {
  const isLoud = trackNoise()
  const finished: Wypowiedz[] = []
  let utterance: Wypowiedz | undefined
  let segment: FragmentMowy | undefined
  let preRoll: Int16Array[] = []
  let [speechRun, silenceRun, lastEnd] = [0, 0, 0]

  function endUtterance() {
    if (utterance) finished.push(utterance)
    utterance = undefined
  }

  function handOut(): FragmentMowy | undefined {
    const done = segment
    segment = undefined
    return done && done.mowaMs >= leastSpeechMs ? done : undefined
  }

  function begin(time: number) {
    const earlierSpeechMs = (onsetFrames - 1) * ramkaMs
    utterance = { start: time - earlierSpeechMs, koniec: time + ramkaMs }
    segment ??= { start: time - preRoll.length * ramkaMs, ramki: [], mowaMs: 0 }
    segment.ramki.push(...preRoll)
    segment.mowaMs += earlierSpeechMs
    preRoll = []
  }

  function goOn(frame: Int16Array, isSpeech: boolean, time: number): FragmentMowy | undefined {
    const open = segment!
    open.ramki.push(frame)
    if (isSpeech) {
      open.mowaMs += ramkaMs
      open.ostatniaMowa = time + ramkaMs
      utterance!.koniec = time + ramkaMs
    }
    const lengthMs = open.ramki.length * ramkaMs
    if (silenceRun >= pauseFrames) {
      endUtterance()
      lastEnd = time
      return open.mowaMs >= enoughSpeechMs ? handOut() : undefined
    }
    if (lengthMs < longestSegmentMs && (isSpeech || lengthMs < longSegmentMs)) return undefined
    const done = handOut()
    if (isSpeech) segment = { start: time, ramki: [], mowaMs: 0, ostatniaMowa: time }
    else endUtterance()
    return done
  }

  return {
    dodajRamke(frame, energy, time) {
      const isSpeech = isLoud(energy)
      speechRun = isSpeech ? speechRun + 1 : 0
      silenceRun = isSpeech ? 0 : silenceRun + 1
      if (!utterance && speechRun >= onsetFrames) begin(time)
      if (utterance) return goOn(frame, isSpeech, time)

      preRoll = [...preRoll, frame].slice(-preRollFrames)
      return segment && time >= lastEnd + longestWaitMs ? handOut() : undefined
    },
    dokoncz() {
      endUtterance()
      return handOut()
    },
    wypowiedzi: () => (utterance ? [...finished, utterance] : [...finished]),
  }
}

const groupFrames = 50
const groupsKept = 5
const leastNoise = 0.0005

/** Tells speech by how far it rises above the quietest moments of the last seconds. */
function trackNoise(): (energy: number) => boolean {
  let minima: number[] = []
  let smallest = Infinity
  let [count, floor] = [0, 0]

  return (energy) => {
    smallest = Math.min(smallest, energy)
    count++
    const isFirstGroup = minima.length === 0
    if (isFirstGroup) floor = Math.max(smallest, leastNoise)
    const isWarmingUp = isFirstGroup && count <= warmUpFrames
    if (count === groupFrames) {
      minima = [...minima, smallest].slice(-groupsKept)
      floor = Math.max(Math.min(...minima), leastNoise)
      smallest = Infinity
      count = 0
    }
    return !isWarmingUp && energy > Math.max(noiseFactor * floor, quietestSpeech)
  }
}
