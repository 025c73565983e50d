import type { PresenceRecord } from '@/core/records/messages'
import type { Trail } from './useTrail'
import { useValues } from './useValues'

export function useOfficeState([{ adminMode }]: Trail) {
  return useValues({
    /** What a manager has chosen himself of "Agent / Manager". A look at an agent's account lasts until he is on his panel. */
    chosenMode: adminMode,
    /** By lower-case e-mail. */
    presenceData: {} as Record<string, PresenceRecord>,
    isChatOpen: false,
    /** The open conversation: an e-mail or a channel. Empty while the messenger shows its list. */
    chatRecipient: '',
  })
}
