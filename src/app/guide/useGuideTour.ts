import { useEffect, useEffectEvent, useState } from 'react'
import { guideVideos } from '@/core/settings'
import type { GuideStage } from './guideStage'
import { guideSectionAt, guideSections, guideStepTable } from './guideSteps'
import { playStep, type Waiting } from './playStep'

export const guideTransitionMs = 650
/** Without a video there is nothing to fade: only the new screen needs a moment to settle. */
const settleMs = 150

type Place = { index: number } & ({ phase: 'in' | 'idle' | 'offer' } | { phase: 'out'; target: number })

export type GuideTour = ReturnType<typeof useGuideTour>

export interface TourOptions {
  startAtIndex: number
  singleTopicMode: boolean
  stage: GuideStage
  onClose: () => void
}

/** Which step is on, and the ways from it to another. */
export function useGuideTour({ startAtIndex, singleTopicMode, stage, onClose }: TourOptions) {
  const [place, setPlace] = useState<Place>({
    index: Math.max(0, Math.min(startAtIndex, guideStepTable.length - 1)),
    phase: 'in',
  })
  /** The last answer about a video. It holds for the layout while the next one loads. */
  const [media, setMedia] = useState<{ file: string; video: HTMLVideoElement | null }>()
  const [targetId, pointAt] = useState<string>()
  const [waiting, wait] = useState<Waiting | null>(null)

  const { index, phase } = place
  const step = guideStepTable[index]
  const section = guideSectionAt(index)
  const isLast = singleTopicMode || index === section.to
  const following = singleTopicMode ? undefined : guideSections.find(({ from }) => from === index + 1)
  const video = (guideVideos.includes(step.file) && media?.video) || null
  const hasVideo = video !== null
  // While only texts show, a step does not wait to hear of its video: that answer may be slow or never come.
  const isPlaying = phase === 'idle' && (!hasVideo || media?.file === step.file)

  function goTo(target: number) {
    stage.leaveStep(step)
    // After the end of a section its last step must not show up again.
    setPlace(phase === 'offer' ? { index: target, phase: 'in' } : { index, phase: 'out', target })
  }

  function next() {
    if (phase === 'out') return
    if (!hasVideo) stage.recordWatched(step.file)
    if (!isLast) return goTo(index + 1)
    if (!following) return onClose()
    stage.leaveStep(step)
    setPlace({ index, phase: 'offer' })
  }

  const goOn = useEffectEvent(next)
  const leave = useEffectEvent(() => stage.leaveStep(step))

  useEffect(() => {
    stage.recordOpening()
    return () => leave()
  }, [stage])

  useEffect(() => stage.enterStep(step), [stage, step])

  useEffect(() => {
    if (place.phase !== 'in' && place.phase !== 'out') return
    const after: Place = place.phase === 'out' ? { index: place.target, phase: 'in' } : { ...place, phase: 'idle' }
    const withoutVideoMs = place.phase === 'in' ? settleMs : 0
    const timer = setTimeout(() => setPlace(after), hasVideo ? guideTransitionMs : withoutVideoMs)
    return () => clearTimeout(timer)
  }, [place, hasVideo])

  useEffect(() => {
    if (!isPlaying) return
    const visit = new AbortController()
    const markWatched = () => stage.recordWatched(step.file)
    playStep(step, video, { ...stage, pointAt, wait, markWatched, next: () => goOn() }, visit.signal)
    return () => visit.abort()
  }, [isPlaying, step, video, stage])

  return {
    step,
    index,
    phase,
    section,
    isLast,
    video,
    targetId,
    waiting,
    offered: phase === 'offer' ? following : undefined,
    next,
    goTo,
    back: singleTopicMode || index === section.from ? undefined : () => goTo(index - 1),
    setVideo: (found: HTMLVideoElement | null) => setMedia({ file: step.file, video: found }),
  }
}
