// The voice command centre: the model says what an utterance asks for, and the executor does it.
import { aiModels } from '@/core/ai/aiText'
import { clientsNamedWithIllness } from '@/core/ai/personalData'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast, ToastMessage } from '@/ui/toastMessage'
import { localDateKey } from '@/core/time/today'
import { failureText, UserError } from '@/core/texts/userError'
import { shortestUtterance, type VoiceAction } from '@/core/ai/voiceCommands'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { NOT_CONFIGURED, SWITCHED_OFF } from '@/platform/aiRefusal'
import { AiFailure } from '../askNoteAi'
import { voiceCommandPrompt } from '../prompts/voiceCommandPrompt'
import { readVoiceAnswer } from './readVoiceAnswer'

export interface CommandDeps {
  /** Whom the agent may speak of. */
  leads?: readonly LeadFields[]
  executeVoiceActions: (actions: VoiceAction[], utterance: string, today: string) => Promise<void>
  setAiToast: SetToast
  setIsAiProcessing: (isProcessing: boolean) => void
}

const patienceMs = 30_000

/** What the model cannot read is saved as a personal note. When a write fails, the window stays open with its text. */
export async function handleKelvoBrainDump(deps: CommandDeps, utterance: string, now = new Date()): Promise<void> {
  const { executeVoiceActions, setAiToast } = deps
  if (utterance.trim().length < shortestUtterance)
    return setAiToast({ type: 'error', message: translate('quickCapture.toastEmpty') })

  await whileProcessing(deps, 'Błąd Brain:', async () => {
    const { actions, feedback, excuse } = await recognise(
      utterance,
      now,
      clientsNamedWithIllness(utterance, deps.leads),
    )
    if (!excuse) setAiToast({ type: 'info', message: feedback || translate('quickCapture.processing') })
    await executeVoiceActions(actions, utterance, localDateKey(now))
    if (excuse) setAiToast(excuse)
  })
}

/** Runs the actions to which the person has said yes. */
export function runConfirmedActions(deps: CommandDeps, actions: readonly VoiceAction[]): Promise<void> {
  const confirmed = actions.map((action) => ({ ...action, __confirmed: true }))
  return whileProcessing(deps, 'Błąd potwierdzenia akcji głosowej:', () =>
    deps.executeVoiceActions(confirmed, '', localDateKey()),
  )
}

async function whileProcessing(deps: CommandDeps, logAs: string, work: () => Promise<void>): Promise<void> {
  deps.setIsAiProcessing(true)
  try {
    await work()
  } catch (error) {
    console.error(logAs, error)
    const type = error instanceof UserError ? 'warning' : 'error'
    deps.setAiToast({ type, message: failureText(error, translate('quickCapture.actionFailed')) })
  } finally {
    deps.setIsAiProcessing(false)
  }
}

interface Recognised {
  actions: VoiceAction[]
  feedback?: string
  /** Why the utterance only becomes a note. */
  excuse?: ToastMessage
}

async function recognise(utterance: string, now: Date, about: readonly LeadFields[]): Promise<Recognised> {
  try {
    const answer = readVoiceAnswer(await askModel(voiceCommandPrompt(utterance, now), about))
    // Only a name that it reads can a model bring into its first form: "klienta Marka Nowaka" is Marek Nowak.
    const isNewClient = answer.actions.some(({ intent }) => intent === 'CREATE_LEAD')
    return isNewClient && about.length > 0 ? await recognise(utterance, now, []) : answer
  } catch (error) {
    return { actions: [{ intent: 'SAVE_NOTE' }], excuse: excuseFor(error) }
  }
}

async function askModel(prompt: string, about: readonly LeadFields[]): Promise<string> {
  const generationConfig = { responseMimeType: 'application/json', temperature: 0.1 } as const
  const geminiPayload = { contents: [{ parts: [{ text: prompt }] }], generationConfig }
  const { ok, status, answer } = await postAi(
    { provider: 'anthropic', model: aiModels.fast, geminiPayload },
    { signal: AbortSignal.timeout(patienceMs), about },
  )
  if (!ok) throw new AiFailure(status, answer.error)
  return aiAnswerText(answer)
}

function excuseFor(error: unknown): ToastMessage {
  const status = error instanceof AiFailure && error.status
  if (status === NOT_CONFIGURED) return { type: 'warning', message: translate('quickCapture.savedAiMissing') }
  if (status === SWITCHED_OFF) return { type: 'warning', message: translate('quickCapture.savedAiOff') }
  console.error('Błąd Brain:', error)
  return { type: 'error', message: translate('app.toastAiError') }
}
