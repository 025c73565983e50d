import type { ViewId } from '@/core/views'
import type { CountGate, GuideGate } from './guideStep'

export interface GuideFacts {
  view: ViewId
  focusLeadId: string | undefined
  /** The lead's counts are unknown until its whole record has come: the list's copy has no history. */
  counts: Record<CountGate, number | undefined>
}

/** What is added while the video still plays does not pass these. */
export function isCountGate(gate: GuideGate): gate is CountGate {
  return gate === 'noteSaved' || gate === 'meetingAdded' || gate === 'labelCreated'
}

/** Starts watching, until the signal. The result says whether the person has done the thing since. */
export function watchGate(
  gate: GuideGate,
  targetId: string | undefined,
  readFacts: () => GuideFacts,
  signal: AbortSignal,
): () => boolean {
  if (gate === 'click') return watchClick(targetId, signal)
  if (gate === 'leadCreated') {
    const before = readFacts().focusLeadId
    return () => ![before, undefined].includes(readFacts().focusLeadId)
  }
  if (!isCountGate(gate)) return () => readFacts().view === gate.view

  let before = readFacts().counts[gate]
  return () => {
    const count = readFacts().counts[gate]
    before ??= count
    return count !== undefined && before !== undefined && count > before
  }
}

function watchClick(targetId: string | undefined, signal: AbortSignal): () => boolean {
  let isClicked = false
  const listen = ({ target }: Event) => {
    if (targetId && target instanceof Element && target.closest(`#${targetId}`)) isClicked = true
  }
  document.addEventListener('click', listen, { capture: true, signal })
  return () => isClicked
}
