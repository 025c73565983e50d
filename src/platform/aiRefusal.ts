// The two refusals of an AI function that no second try can mend: switched off by the office, and not set up.
import { translate } from '@/core/texts/text'
import { showAiNotice } from './aiFlags'
import type { CallResult } from './callFunction'

export const SWITCHED_OFF = 403
export const NOT_CONFIGURED = 501

/** The person has been told the reason already, so whoever catches this shows no second error. */
export class AiRefusal extends Error {
  override name = 'AiRefusal'

  constructor(
    readonly notice: string,
    readonly status: number,
  ) {
    super('ai-wylaczone')
  }
}

type Reply = Pick<CallResult<object>, 'status' | 'answer'>

/** The sentence to show for such a refusal; empty for any other answer. */
export function refusalNotice({ status, answer }: Reply): string {
  if (status === SWITCHED_OFF) return answer.error || translate('sek.aiFlags.funkcjaWylaczona')
  if (status === NOT_CONFIGURED) return answer.error || translate('sek.aiFlags.funkcjaNieskonfigurowana')
  return ''
}

/** Shows the reason and throws an `AiRefusal` when the answer is such a refusal. */
export function stopIfRefused(reply: Reply): void {
  const notice = refusalNotice(reply)
  if (!notice) return
  showAiNotice(notice)
  throw new AiRefusal(notice, reply.status)
}
