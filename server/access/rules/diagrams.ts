import { everythingUnderUid } from '../../lifecycle/lifecycle'
import { serverOnly } from '../rulesFor'

export const diagramSaves = serverOnly('users/*/diagramSaves', { lifecycle: everythingUnderUid })

export const drawioSaves = serverOnly('users/*/drawioSaves', { lifecycle: everythingUnderUid })
