// Whoever is called otherwise from now on signs so everywhere: letters of his assistants, client messages and needs analyses.
import { anyOf, where } from '@/core/database/documents'
import { delegationsCollection, usersCollection } from '@/core/database/paths'
import type { Delegation } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const renameEverywhere: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  // Where he signs by another name, that one is his choice.
  complete({ before, after }) {
    const [old, name] = [before?.name, after.name]
    if (!old || !name || name === old) return after
    return {
      ...after,
      ...(after.smsSenderName === old && { smsSenderName: name }),
      ...(after.idd?.imieNazwisko === old && { idd: { ...after.idd, imieNazwisko: name } }),
    }
  },
  async follow({ id, before, after }, tx) {
    if (!before || !after?.name || after.name === before.name) return
    const { name } = after
    const ofPerson = anyOf(where('bossUid', '==', id), where('assistantUid', '==', id))
    for (const { id: delegationId, bossUid } of await tx.list<Delegation>([delegationsCollection], [ofPerson])) {
      tx.update([delegationsCollection, delegationId], bossUid === id ? { bossName: name } : { assistantName: name })
    }
  },
}

export default job({ followers: [renameEverywhere] })
