import type { PresenceRecord } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { useOnChange } from './useOnChange'
import { useValues } from './useValues'

export function useOfficeState(user: SessionUser) {
  const state = useValues({
    /** The manager's view of the whole office. */
    adminMode: false,
    /** What he has chosen himself, while that is on or off for something that he opened. */
    chosenMode: null as boolean | null,
    /** "all", "unassigned" or an agent's e-mail in lower case. */
    selectedAgentFilter: user.isGhost ? user.email : 'all',
    /** By lower-case e-mail. */
    presenceData: {} as Record<string, PresenceRecord>,
    isChatOpen: false,
    /** The open conversation: an e-mail or a channel. Empty while the messenger shows its list. */
    chatRecipient: '',
  })
  const { setSelectedAgentFilter } = state

  useOnChange(state.adminMode, (isOn) => isOn || setSelectedAgentFilter('all'))

  return state
}
