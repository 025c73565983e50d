/*
 * Feeds the segmenter made-up runs of quiet and speech and checks when segments come out, where
 * they start and how long they are. No real sound is needed, because loudness is handed over
 * separately from the samples.
 */
import { expect, test } from 'vitest'
import { type FragmentMowy, utworzCietnik } from './segmenter'

/**
 * 320 samples are 20 ms at 16 kHz. They stay zero, as only the number of frames is looked at.
 */
const frame = new Int16Array(320)

/** Even fluent speech has its gaps. Without them it would pass for noise. */
const energyOf = (isSpeech: boolean, time: number) => (isSpeech && time % 500 !== 480 ? 0.1 : 0.001)

/** Runs of quiet and speech by turns, in milliseconds. Gives start and length of what is cut. */
function cut(...runs: number[]) {
  const segmenter = utworzCietnik()
  const segments: FragmentMowy[] = []
  let time = 0
  runs.forEach((length, place) => {
    for (const end = time + length; time < end; time += 20) {
      const done = segmenter.dodajRamke(frame, energyOf(place % 2 === 1, time), time)
      if (done) segments.push(done)
    }
  })
  const sizes = segments.map(({ start, ramki }) => [start, ramki.length * 20])
  return { sizes, utterances: segmenter.wypowiedzi(), last: segmenter.dokoncz() }
}

// Speech at 1000 is recognised on its third frame, at 1040; the 15 frames kept from before take
// the start back to 740. In the second case speech ends at 3100 and 800 ms of pause follow: 3900 -
// 740 = 3160.
test.each<[string, number[], number[][]]>([
  ['two loud frames are a click', [1000, 40, 5000], []],
  ['two seconds go out at the first pause', [1000, 2100, 1000], [[740, 3160]]],
  ['less waits four seconds for more', [1000, 1900, 4760], []],
  ['then it goes out', [1000, 1900, 4800], [[740, 2960]]],
  ['what comes in time joins it', [1000, 1000, 3000, 1500, 1000], [[740, 4580]]],
  ['a cough is dropped', [1000, 280, 6000], []],
  ['a long segment is cut at its first quiet frame', [1000, 42_000], [[740, 40_260]]],
])('%s', (_, runs, segments) => {
  expect(cut(...runs).sizes).toEqual(segments)
})

test('the first moments never count as speech, however loud', () => {
  // Nine warm-up frames cover 0 to 180 ms.
  expect(cut(20, 900, 1000).utterances[0]).toEqual({ start: 180, koniec: 920 })
})

test('what is being said at the end is handed out', () => {
  // The last of the 25 frames is a gap from energyOf, hence 480.
  expect(cut(1000, 500).last).toMatchObject({ start: 740, mowaMs: 480 })
})
