// Dictation on phones: the one recording of the app, which the server writes out when it ends.
import { errorMessage, UserError } from '@/core/texts/userError'
import { isDictationEnabled, notifyAiDisabled, showAiNotice } from './aiFlags'
import { NOT_CONFIGURED, refusalNotice } from './aiRefusal'
import { isMobileBrowser, isNativeApp } from './device'
import { installMicAutoStop, zdarzenieWylaczMikrofon } from './microphones'
import { type CloseRecording, NO_PERMISSION, openRecording } from './openRecording'
import { pause } from './pause'
import { spokenText } from './phantomSpeech'
import { postTranscription, type RecordedAudio, type TranscriptionReply } from './transcribe'

const transcribeRetryStatuses = [429, 500, 502, 503, 504]
/** The office has dictation switched off for a while, or wants another proof of who he is first. */
const transcribeLaterStatuses = [401, 403]
const transcribeRetryDelaysMs = [1500, 4000]
const minRecordingMs = 700

interface Recording {
  close: CloseRecording
  startedAt: number
  onCancel?: () => void
}

let running: Recording | undefined
let lastStep: Promise<unknown> = Promise.resolve()
/** Known after the first try on a server without speech to text, so that nobody dictates into nothing twice. */
let notConfiguredNotice = ''

/** A phone has one recorder: it is opened only after the recording before has let go of it. */
function inTurn<Result>(step: () => Promise<Result>): Promise<Result> {
  const result = lastStep.then(step)
  lastStep = result.catch(() => {})
  return result
}

function replaceRunning(next?: Recording): Recording | undefined {
  const before = running
  running = next
  globalThis.__kelvoDyktafonAktywny = Boolean(next)
  return before
}

export function isRecorderDictation(): boolean {
  return isNativeApp() || isMobileBrowser()
}

/** Fails with "ai-wylaczone", "no-permission" or a `UserError`. A recording that still runs is cancelled. */
export async function startDictationRecording(): Promise<void> {
  if (!isDictationEnabled()) throw new Error('ai-wylaczone')
  if (notConfiguredNotice) throw new UserError(notConfiguredNotice)
  installMicAutoStop()
  window.addEventListener(zdarzenieWylaczMikrofon, cancelAndTellOwner)

  await inTurn(async () => {
    const forgotten = replaceRunning()
    forgotten?.onCancel?.()
    await discard(forgotten)
    replaceRunning({ close: await openRecording(), startedAt: Date.now() })
  })
}

/** The handler is called when somebody else cancels the running recording. */
export function setDictationCancelHandler(handler: () => void): void {
  if (running) running.onCancel = handler
}

export function cancelDictationRecording(): Promise<void> {
  const recording = replaceRunning()
  return inTurn(() => discard(recording))
}

async function discard(recording: Recording | undefined): Promise<void> {
  await recording?.close().catch(() => {})
}

function cancelAndTellOwner(): void {
  const onCancel = running?.onCancel
  void cancelDictationRecording()
  onCancel?.()
}

export type WriteOut = (audio: RecordedAudio) => Promise<string>

/** The server was not reached, had no time or would not: the same recording can be sent again. */
export class RecordingNotSent extends Error {
  /** Why it would not, for the person. */
  notice?: string
}

async function stopAndTranscribe(write: WriteOut): Promise<string> {
  const recording = replaceRunning()
  const audio = recording && (await inTurn(() => closeWhenLongEnough(recording)))
  if (!audio?.base64) throw new Error('empty-recording')
  return write(audio)
}

/** The transcript, possibly empty. A refusal that the person must hear of is a `UserError`. */
export async function writeOut(audio: RecordedAudio): Promise<string> {
  const reply = await postWithRetries(audio).catch((cause: unknown) => {
    throw new RecordingNotSent(errorMessage(cause), { cause })
  })
  if (reply.ok) return spokenText(reply.answer.text ?? '')

  const reason = reply.answer.details || reply.answer.error || 'transcribe-failed'
  console.error('[dyktafon] serwer odrzucił nagranie:', reply.status, reason)
  if (transcribeRetryStatuses.includes(reply.status)) throw new RecordingNotSent(reason)
  const notice = refusalNotice(reply)
  if (transcribeLaterStatuses.includes(reply.status)) throw Object.assign(new RecordingNotSent(reason), { notice })
  if (reply.status === NOT_CONFIGURED) notConfiguredNotice = notice
  throw notice ? new UserError(notice) : new Error(reason)
}

async function closeWhenLongEnough({ close, startedAt }: Recording): Promise<RecordedAudio> {
  const missingMs = startedAt + minRecordingMs - Date.now()
  if (missingMs > 0) await pause(missingMs)
  return close()
}

async function postWithRetries(audio: RecordedAudio): Promise<TranscriptionReply> {
  for (const delay of transcribeRetryDelaysMs) {
    const reply = await postTranscription(audio).catch(passUnlessNetworkFailure)
    if (reply && !transcribeRetryStatuses.includes(reply.status)) return reply
    console.warn('[dyktafon] serwer chwilowo niedostępny, ponawiam:', reply?.status ?? 'sieć')
    await pause(delay)
  }
  return postTranscription(audio)
}

/** `fetch` reports a missing network as a `TypeError`. */
function passUnlessNetworkFailure(error: unknown): undefined {
  if (!(error instanceof TypeError)) throw error
}

export type DictationNotice = 'recording' | 'transcribing' | 'done' | 'error' | 'no-permission'

export interface DictationToggle {
  isRecording: boolean
  setRecording: (isRecording: boolean) => void
  setTranscribing?: (isTranscribing: boolean) => void
  onText: (text: string) => void
  /** Has the finished recording written out; `writeOut` unless somebody keeps it meanwhile. */
  write?: WriteOut
  /** Not called for a refusal with a sentence of its own: that sentence is shown instead. */
  notify?: (state: DictationNotice) => void
}

/** Starts a recording, or ends it and hands its text over. Never fails. */
export async function toggleDictation(toggle: DictationToggle): Promise<void> {
  try {
    if (toggle.isRecording) await endDictation(toggle)
    else if (isDictationEnabled()) await beginDictation(toggle)
    else notifyAiDisabled()
  } catch (error) {
    const notice = noticeOf(error)
    if (notice) showAiNotice(notice)
    else toggle.notify?.(errorMessage(error) === NO_PERMISSION ? NO_PERMISSION : 'error')
  }
}

/** The sentence that a refusal brings along, if any. */
export function noticeOf(error: unknown): string | undefined {
  if (error instanceof UserError) return error.message
  return error instanceof RecordingNotSent ? error.notice : undefined
}

async function beginDictation({ setRecording, notify }: DictationToggle): Promise<void> {
  await startDictationRecording()
  setRecording(true)
  setDictationCancelHandler(() => setRecording(false))
  notify?.('recording')
}

async function endDictation(toggle: DictationToggle): Promise<void> {
  const { setRecording, setTranscribing, onText, write = writeOut, notify } = toggle
  setRecording(false)
  setTranscribing?.(true)
  notify?.('transcribing')
  try {
    const text = await stopAndTranscribe(write)
    if (text) onText(text)
    notify?.('done')
  } catch (error) {
    console.error('[dyktafon] nie udało się przetworzyć nagrania:', errorMessage(error))
    throw error
  } finally {
    setTranscribing?.(false)
  }
}
