import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { GuideFacts } from './guideGates'
import type { GuideStep } from './guideStep'
import { type Audience, playStep } from './playStep'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

function play(fields: Partial<GuideStep>, { withVideo = true } = {}) {
  const video = Object.assign(document.createElement('video'), { play: vi.fn(async () => {}), pause: vi.fn() })
  const facts: GuideFacts = {
    view: 'dashboard',
    focusLeadId: 'a',
    counts: { noteSaved: undefined, meetingAdded: 0, labelCreated: 0 },
  }
  const to = {
    runAction: vi.fn(() => true),
    readFacts: () => facts,
    pointAt: vi.fn(),
    wait: vi.fn(),
    markWatched: vi.fn(),
    next: vi.fn(),
  } satisfies Audience
  const visit = new AbortController()
  const step = { file: 'a.mp4', section: '', menuLabel: '', caption: '', ...fields }
  playStep(step, withVideo ? video : null, to, visit.signal)

  function reach(seconds: number) {
    video.currentTime = seconds
    vi.advanceTimersByTime(300)
  }
  return { video, facts, to, visit, reach, end: () => video.dispatchEvent(new Event('ended')) }
}

test('highlights follow the video, and rewinding repeats no action', () => {
  const { to, reach } = play({
    timedActions: [{ at: 3, action: 'demoLabelOn' }],
    highlights: [
      { from: 1, to: 3, targetId: 'first' },
      { from: 3, targetId: 'second' },
    ],
  })
  reach(2)
  expect(to.runAction).not.toHaveBeenCalled()
  for (const seconds of [3, 0, 9]) reach(seconds)
  expect(to.runAction).toHaveBeenCalledOnce()
  expect(to.pointAt.mock.calls.flat()).toEqual([undefined, 'first', 'second', undefined, 'second'])
})

test.each([
  ['goes on by itself', false, 1],
  ['does nothing more once the step is left', true, 0],
])('after its video a step without a gate %s', (_name, isLeft, moves) => {
  const { to, visit, end } = play({})
  end()
  if (isLeft) visit.abort()
  vi.advanceTimersByTime(1200)
  expect(to.markWatched).toHaveBeenCalledOnce()
  expect(to.next).toHaveBeenCalledTimes(moves)
})

test('a count gate ignores what was added while the video played', () => {
  const { to, facts, reach, end } = play({ gate: 'meetingAdded' })
  facts.counts.meetingAdded = 1
  end()
  reach(9)
  expect(to.next).not.toHaveBeenCalled()
  facts.counts.meetingAdded = 2
  vi.advanceTimersByTime(900)
  expect(to.next).toHaveBeenCalledOnce()
})

test('without a video the step waits, and the arrival of the history is not taken for a note', () => {
  const { to, facts } = play({ gate: 'noteSaved' }, { withVideo: false })
  facts.counts.noteSaved = 4
  vi.advanceTimersByTime(60_000)
  expect(to.next).not.toHaveBeenCalled()
  facts.counts.noteSaved = 5
  vi.advanceTimersByTime(300)
  expect(to.next).toHaveBeenCalledOnce()
})

test('a gate inside the video stops it once, until the person has done the thing', () => {
  const { video, to, facts, reach } = play({ midGate: { at: 4, type: 'view', view: 'list', hint: 'open the list' } })
  reach(4)
  reach(4)
  expect(to.wait).toHaveBeenLastCalledWith(expect.objectContaining({ hint: 'open the list' }))
  expect(video.play).toHaveBeenCalledOnce()
  facts.view = 'list'
  reach(4)
  reach(5)
  expect(to.wait).toHaveBeenLastCalledWith(null)
  expect(video.play).toHaveBeenCalledTimes(2)
  expect(video.pause).toHaveBeenCalledOnce()
})
