// What the browser's speech recogniser and the phone's have in common.

export interface RecognitionResult extends ArrayLike<{ transcript: string }> {
  isFinal: boolean
}

export interface RecognitionEvent {
  /** The first result that is new. */
  resultIndex: number
  results: ArrayLike<RecognitionResult>
}

export interface RecognitionError {
  /** Such as "not-allowed", "network" or "no-speech". */
  error: string
}

export interface Recogniser {
  lang: string
  continuous: boolean
  interimResults: boolean
  onstart?: (() => void) | null
  onresult: ((event: RecognitionEvent) => void) | null
  onerror: ((event: RecognitionError) => void) | null
  onend: (() => void) | null
  start(...settings: unknown[]): unknown
  stop(): unknown
  abort?(): unknown
  /** Only the browser's has it. */
  addEventListener?(type: 'end' | 'error', listener: (event: RecognitionError) => void): void
  /** Only the phone's has it: whether a listening period is open. */
  _active?: boolean
  /** Until this time `start` is ignored. */
  __wylaczonyDo?: number
  /** An ordinary stop-all leaves it running. */
  __staly?: boolean
  /** The restart guard refuses every further `start`, without any event. */
  __zablokowany?: boolean
}

export interface RecogniserClass {
  new (): Recogniser
  __kelvoRejestr?: boolean
  __kelvoStraz?: boolean
}
