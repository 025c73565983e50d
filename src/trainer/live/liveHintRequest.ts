/*
 * Builds one prompt out of the talk so far, sends it to the model and reduces the reply to a hint
 * or an empty text. A sales talk brings the insurer's terms and the client's notes into the
 * prompt; a presentation brings what was said earlier instead. The model is told to answer BRAK
 * when it has nothing to say, and that word is turned into the empty text here, so prompt and
 * clean-up must change together.
 */
import { promptLanguageSuffix } from '@/core/ai/aiText'
import { translate } from '@/core/texts/text'
import { type AiGatewayRequest, aiAnswerText, postAi } from '@/platform/aiGateway'
import { trainerModel } from '../askTrainerModel'
import { notesBlock, quoted, type TalkContext, termsBlock } from '../talkContext'

export interface HintRequest extends TalkContext {
  /** The coach's instructions. */
  system: string
  isPitch: boolean
  /** What was said since the last request. */
  fragment: string
  /** What was said before it; only for a presentation. */
  earlier: string
  /** The last hints, newest first. */
  given: readonly string[]
}

/**
 * Blocks that do not apply come out as false or empty and are filtered away before joining, so
 * they leave no gap. The fragment stands last before the cue for the answer, after all the
 * background.
 */
export function liveHintPromptFor(request: HintRequest): string {
  const { system, isPitch, fragment, earlier, given } = request
  // The word named here must stay the one that `askForHint` looks for, whatever language the hint
  // is in.
  const language = promptLanguageSuffix('the single word BRAK when there is nothing to say')
  const blocks = [
    system,
    !isPitch &&
      termsBlock(
        request,
        'przy pytaniach o fakty opieraj się na tych danych i podawaj konkretne świadczenia albo pakiety, które w nich są:',
      ),
    !isPitch &&
      notesBlock(request, 'wcześniejsze ustalenia z tym klientem; nawiąż do nich, gdy pasują do tego, co teraz pada'),
    quoted(
      'JUŻ PODANE PRZEZ CIEBIE PODPOWIEDZI W TEJ ROZMOWIE (nie wracaj do tych tematów, także innymi słowami, chyba że sytuacja naprawdę się zmieniła, na przykład klient sam o tym teraz mówi):',
      given.join('\n'),
    ),
    isPitch &&
      quoted(
        'WCZEŚNIEJ W TEJ ROZMOWIE (tylko kontekst: co już padło i co klient mówił o sobie; nie odpowiadaj na to drugi raz):',
        earlier,
      ),
    language &&
      `${language.trim()} Translate the label at the start of the hint (RÓB, OBIEKCJA, UWAGA, EMOCJA) into that language as well.`,
    quoted('FRAGMENT ROZMOWY (ostatnie wypowiedzi, na to reagujesz):', fragment),
    'PODPOWIEDŹ:',
  ]
  return blocks.filter(Boolean).join('\n\n')
}

/** The hint, or an empty text when there is nothing to say. */
export async function askForHint(request: HintRequest, signal: AbortSignal): Promise<string> {
  const generationConfig: AiGatewayRequest['geminiPayload']['generationConfig'] = request.isPitch
    ? { temperature: 0.3, thinkingConfig: { thinkingLevel: 'low' } }
    : { temperature: 0.3 }
  const contents = [{ parts: [{ text: liveHintPromptFor(request) }] }]
  const options = { signal, about: request.client && [request.client] }
  const reply = await postAi({ model: trainerModel, geminiPayload: { contents, generationConfig } }, options)
  // A refused request throws, so that the caller can tell it from a model that had nothing to say.
  if (!reply.ok) throw new Error(translate('sek.TrenerAI.bladSerwera', { status: reply.status }))
  // A hint may still end with a needless BRAK on a line of its own: "Zapytaj o dzieci.\nBRAK"
  // becomes "Zapytaj o dzieci." Within a line the word is left alone.
  const answer = aiAnswerText(reply.answer)
    .trim()
    .replace(/[\r\n]+\s*BRAK$/i, '')
    .trim()
  return /^BRAK$/i.test(answer) ? '' : answer
}
