import type { PresenceRecord } from '@/core/records/messages'
import { useValues } from './useValues'

export function useOfficeState() {
  return useValues({
    /** By lower-case e-mail. */
    presenceData: {} as Record<string, PresenceRecord>,
    isChatOpen: false,
    /** The open conversation: an e-mail or a channel. Empty while the messenger shows its list. */
    chatRecipient: '',
  })
}
