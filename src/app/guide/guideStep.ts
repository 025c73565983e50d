import type { ViewId } from '@/core/views'

export type CountGate = 'noteSaved' | 'meetingAdded' | 'labelCreated'

/** What the person has to do before the guide goes on. */
export type GuideGate = 'click' | 'leadCreated' | CountGate | { type: 'view'; view: ViewId }

/** A pause inside the video. */
export type MidGate = { at: number; hint: string; targetId?: string } & (
  | { type: 'click' | CountGate }
  | { type: 'view'; view: ViewId }
)

export type Demonstration =
  | 'demoLabelOn'
  | 'demoAddressOn'
  | 'demoDuplicateOn'
  | 'demoFillLead'
  | 'openQuickCapture'
  | 'openSalesDemo'
  | 'openCallResultDemo'
  | 'openPlanner'
  | 'closePlanner'

/** `open:` unfolds the section with that element id, `click:` presses the element. */
export type GuideAction = Demonstration | `${'open' | 'click'}:${string}`

/** Texts are catalogue keys, times are seconds of the video. */
export interface GuideStep {
  /** The video under /hologram/, and the name under which the step counts as watched. */
  file: string
  section: string
  menuLabel: string
  caption: string
  dur?: number
  /** The view that the step starts on. */
  nav?: ViewId
  openFocusLead?: boolean
  closeFocusLead?: boolean
  targetId?: string
  /** Replaces `targetId` for the highlight. */
  highlights?: { from: number; to?: number; targetId: string }[]
  timedActions?: { at: number; action: GuideAction }[]
  midGate?: MidGate
  gate?: GuideGate
  waitHint?: string
  /** A large panel in the middle, over a veil. */
  mode?: 'warsztat'
  panelSide?: 'left'
}

/** A run of steps with the same section name; `to` is the index of its last. */
export interface GuideSection {
  name: string
  from: number
  to: number
}

export function sectionsOf(steps: readonly Pick<GuideStep, 'section'>[]): GuideSection[] {
  const sections: GuideSection[] = []
  for (const [index, { section }] of steps.entries()) {
    const last = sections.at(-1)
    if (last?.name === section) last.to = index
    else sections.push({ name: section, from: index, to: index })
  }
  return sections
}

export function highlightTargetAt({ highlights, targetId }: GuideStep, seconds: number): string | undefined {
  if (!highlights) return targetId
  return highlights.find(({ from, to = Infinity }) => from <= seconds && seconds < to)?.targetId
}
