// Whoever left the mailings has left under every way of writing his address.
import { addressesIn } from '@/core/contact/emails'
import { unsubscribedEmailsCollection } from '@/core/database/paths'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const noteReadForm: Follower = {
  collection: unsubscribedEmailsCollection,
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (!after) return
    for (const address of addressesIn(id)) {
      const path = [unsubscribedEmailsCollection, address]
      if (address !== id && !(await tx.find(path))) tx.set(path, after)
    }
  },
}

export default job({ followers: [noteReadForm] })
