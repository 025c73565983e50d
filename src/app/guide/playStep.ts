import { type GuideFacts, isCountGate, watchGate } from './guideGates'
import { type GuideAction, type GuideGate, type GuideStep, highlightTargetAt, type MidGate } from './guideStep'

export const guideTickMs = 300
const pauseAfterVideoMs = 1200

/** What the guide waits for, and the way past it. */
export interface Waiting {
  hint: string | undefined
  skip: () => void
}

export interface Audience {
  runAction: (action: GuideAction) => boolean
  readFacts: () => GuideFacts
  pointAt: (targetId: string | undefined) => void
  wait: (waiting: Waiting | null) => void
  markWatched: () => void
  next: () => void
}

export function startVideo(video: HTMLVideoElement): void {
  // A browser may refuse to start with sound. The video then stays paused until it is clicked.
  video.play().catch(() => null)
}

/**
 * Plays one visit of a step, until the signal. Without its video a step keeps time by the clock, waits at its gate
 * from the start, and never goes on before the person has done something.
 */
export function playStep(step: GuideStep, video: HTMLVideoElement | null, to: Audience, signal: AbortSignal): void {
  const { gate, midGate, targetId } = step
  const startedAt = performance.now()
  const watch = (condition: GuideGate, id?: string) => watchGate(condition, id, to.readFacts, signal)
  let pending = step.timedActions ?? []
  let isGatePassed = gate && !isCountGate(gate) ? watch(gate, targetId) : null
  let isMidGateAhead = true
  let isMidGatePassed: (() => boolean) | null = null
  let advance: ReturnType<typeof setTimeout> | undefined

  function tick() {
    const seconds = video ? video.currentTime : (performance.now() - startedAt) / 1000
    pending = pending.filter(({ at, action }) => at > seconds || !to.runAction(action))
    if (video && midGate && isMidGateAhead && seconds >= midGate.at) stopAt(midGate)
    if (isMidGatePassed?.()) resume()
    to.pointAt(highlightTargetAt(step, seconds))
    if (!isGatePassed?.()) return
    isGatePassed = null
    to.next()
  }

  function stopAt(stop: MidGate) {
    video?.pause()
    isMidGateAhead = false
    isMidGatePassed = watch(stop.type === 'view' ? stop : stop.type, stop.targetId)
    to.wait({ hint: stop.hint, skip: resume })
  }

  function resume() {
    isMidGatePassed = null
    to.wait(null)
    if (video) startVideo(video)
  }

  function waitAtGate() {
    if (!gate) return
    isGatePassed ??= watch(gate, targetId)
    to.wait({ hint: step.waitHint, skip: to.next })
  }

  function endVideo() {
    to.markWatched()
    if (gate) waitAtGate()
    else advance = setTimeout(to.next, pauseAfterVideoMs)
  }

  const ticking = setInterval(tick, guideTickMs)
  signal.addEventListener('abort', () => {
    clearInterval(ticking)
    clearTimeout(advance)
    video?.pause()
    to.wait(null)
    to.pointAt(undefined)
  })

  if (video) {
    video.addEventListener('ended', endVideo, { signal })
    video.currentTime = 0
    startVideo(video)
  } else waitAtGate()
  tick()
}
