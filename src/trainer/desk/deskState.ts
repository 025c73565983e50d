// What the trainer's screen shows.
import type { SavedHint, SesjaTrenera, TrainerLeadContext, TrainerMode } from '@/core/records/trainer'
import { translate } from '@/core/texts/text'
import type { StanSluchacza } from '../engine/conversation'
import type { MetrykiSpotkania } from '../engine/meetingMetrics'
import { type ClientNotes, noNotes } from '../talkContext'

export interface LiveHint extends SavedHint {
  id: number
}

/** The talk on the screen, from its start until the next one. */
export interface Talk {
  /** ISO time; no two have the same. */
  startedAt: string
  mode: TrainerMode
  /** Fixed when listening starts, or the first client linked while it lasts: a later one is the next talk's. */
  lead: TrainerLeadContext | null
  /** When the agent confirmed that the client agrees to the notes. */
  zgoda: Date | null
  liczby: MetrykiSpotkania | null
  /** A second summary would stand in the client's history twice. */
  isSummedUp: boolean
}

/** A talk without a summary. */
export interface HeardTalk {
  talk: Talk
  transcript: string
  /** False where the device has no room for it: it is then gone with the page. */
  isKept: boolean
}

/** What should stand on a client's card, and could not be written there. */
export interface UnfiledNote {
  lead: TrainerLeadContext
  text: string
  /** The talk that it sums up, which waits on the device until then. */
  startedAt: string
}

export interface DeskState {
  mode: TrainerMode
  /** "pitch" is the presentation of KELVO itself. */
  flavour: 'insurance' | 'pitch'
  /** "starting" while the browser asks for a tab and the microphone, "finishing" while the last words are written out. */
  activity: 'idle' | 'starting' | 'listening' | 'finishing'
  talk: Talk | null
  /** The client whose card led here last. */
  linked: TrainerLeadContext | null
  notes: ClientNotes

  company: string
  terms: string
  isLoadingTerms: boolean

  /** All that was said. */
  transcript: string
  /** The end of it, with the phrase that is being spoken. */
  shown: string
  hints: LiveHint[]
  isAsking: boolean

  summary: string
  /** It is of the talk before: the next one began while it was being written. */
  isSummaryOlder: boolean
  /** Null while no summary is being written; empty when there is nothing to say about its progress. */
  progress: string | null
  /** Why there is no summary. */
  notice: string
  /** Oldest first. */
  unfiled: readonly UnfiledNote[]
  /** What was heard and has no summary yet, whatever the screen shows now. */
  waiting: readonly HeardTalk[]

  segments: StanSluchacza
  failedSegments: number
}

export const nothingHeard = {
  transcript: '',
  shown: '',
  summary: '',
  isSummaryOlder: false,
  notice: '',
  segments: { wTrakcie: 0, mowaSekund: 0 },
  failedSegments: 0,
} satisfies Partial<DeskState>

export const emptyDesk: DeskState = {
  ...nothingHeard,
  mode: 'record',
  flavour: 'insurance',
  activity: 'idle',
  talk: null,
  linked: null,
  notes: noNotes,
  company: '',
  terms: '',
  isLoadingTerms: false,
  hints: [],
  isAsking: false,
  progress: null,
  unfiled: [],
  waiting: [],
}

const shownLength = 4000

export function endOf(text: string): string {
  return text.trim().slice(-shownLength)
}

/** While a talk runs or is being summed up, that is its client, whoever has been linked since. */
export function leadOnScreen({ activity, progress, talk, linked }: DeskState): TrainerLeadContext | null {
  return activity === 'idle' && progress === null ? linked : (talk?.lead ?? null)
}

export function hasContent({ summary, shown, transcript, hints }: DeskState): boolean {
  return Boolean(summary || shown || transcript.trim() || hints.length > 0)
}

/** A talk that was heard but not summed up, because the microphone, the network or the model failed. */
export function awaitsSummary({ activity, progress, talk, transcript }: DeskState): boolean {
  const isOver = activity === 'idle' && progress === null
  return isOver && !!talk && talk.mode !== 'live' && !talk.isSummedUp && !!transcript.trim()
}

/** Talks to be summed up that the summary's own place does not offer. */
export function otherWaiting(state: DeskState): readonly HeardTalk[] {
  const offered = state.mode !== 'live' && awaitsSummary(state) ? state.talk?.startedAt : undefined
  return state.waiting.filter(({ talk }) => talk.startedAt !== offered)
}

export function defaultSessionName(company: string, now = new Date()): string {
  const time = now.toLocaleTimeString('pl-PL', { hour: '2-digit', minute: '2-digit' })
  const insurer = company ? ` (${company})` : ''
  return `${translate('sek.TrenerAI.defaultSessionName')}${now.toLocaleDateString('pl-PL')} ${time}${insurer}`
}

export function sessionOf(state: DeskState, typedName: string): SesjaTrenera {
  const { talk, company, transcript, shown, hints, summary, isSummaryOlder } = state
  const mode = talk?.mode ?? state.mode
  return {
    name: typedName.trim() || defaultSessionName(company),
    mode,
    company: company || null,
    transcript: transcript.trim() || shown,
    tips: mode === 'live' ? hints.map(({ text, time }) => ({ text, time })) : [],
    summary: mode === 'live' || isSummaryOlder ? '' : summary,
    createdAt: new Date().toISOString(),
    leadId: talk?.lead?.id ?? null,
  }
}
