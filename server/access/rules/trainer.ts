import { everythingUnderUid } from '../../lifecycle/lifecycle'
import { serverOnly } from '../rulesFor'

export const trainerSessions = serverOnly('users/*/trenerSessions', { lifecycle: everythingUnderUid })

export const prompterHints = serverOnly('users/*/suflerLive', { lifecycle: everythingUnderUid })
