// A client who is deleted for good doesn't see his portal any more, until he returns.
import { removeField } from '@/core/database/documents'
import { leadsCollection, panelAccessCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import type { StoredAccess } from '../clientPanel/panelRecords'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const closePortal: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    const isGone = !!after?.isSystemHidden
    if (!after || isGone === !!before?.isSystemHidden) return
    const path = [panelAccessCollection, id]
    const access = await tx.find<StoredAccess>(path)
    if (isGone && access && access.status !== 'wstrzymany') {
      tx.update(path, { status: 'wstrzymany', sesjeOd: nowIso(), beforeDeletion: access.status })
    }
    // What his agent had suspended himself stays so.
    if (!isGone && access?.beforeDeletion) {
      tx.update(path, { status: access.beforeDeletion, beforeDeletion: removeField() })
    }
  },
}

export default job({ followers: [closePortal] })
