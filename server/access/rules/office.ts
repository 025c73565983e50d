import { deleted, underOfficeId } from '../../lifecycle/lifecycle'
import { ownId } from '../conditions'
import { serverOnly } from '../rulesFor'

/** Under the office's id, or `solo_<uid>`. */
export const boards = serverOnly('D/dev_boards', {
  lifecycle: { ...underOfficeId, account: deleted(({ uid }) => ownId.is(`solo_${uid}`)) },
})
