import { translate } from '@/core/texts/text'
import { errorCode, errorMessage } from '@/core/texts/userError'

/** Why a message wasn't stored, as the reason in a toast. */
export function messageFault(error: unknown): string {
  // The server counts first messages to strangers.
  return errorCode(error) === 'resource-exhausted' ? translate('sek.wsparcieICzat.zaDuzoNowych') : errorMessage(error)
}
