// Brings what somebody has kept alone into the office that he got. As queued work it is finished though the server stops
// in the middle: nobody would ask for it again.
import type { Mover } from '../lifecycle/lifecycle'
import { moveRecords } from '../lifecycle/moveRecords'
import { job } from './frame/job'

export default job<Mover>({ work: ({ documents, payload }) => moveRecords(documents, payload) })
