// Whoever deletes an account: what was its person's own, and waited for him, ends with it.
import {
  dataPath,
  delegationMirrorDocId,
  delegationMirrorsCollection,
  delegationsCollection,
  secretariatRequestsCollection,
  userPath,
  usersCollection,
} from '@/core/database/paths'
import { where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Delegation, SecretariatRequest } from '@/core/records/secretariat'
import type { UserProfile } from '@/core/records/user'
import { accountStatePath, type AccountState } from '../accounts/session'
import type { Follower, Reader } from '../database/contract'
import { eraseWhatWaited } from '../lifecycle/eraseRecords'
import type { Leaver } from '../lifecycle/lifecycle'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'

const noteLeaver: Follower<UserProfile> = {
  collection: `D/${usersCollection}`,
  copyFormat: null,
  follow({ id: uid, before, after }, tx) {
    if (!before || after) return
    const leaver: Leaver = { uid, email: toLowerTrimmed(before.email), name: before.name, orgId: null }
    enqueue(tx, 'recordsOfLeaver', leaver)
  },
}

async function isDeleted(reader: Pick<Reader, 'find'>, uid: string): Promise<boolean> {
  if (await reader.find(userPath(uid))) return false
  return (await reader.find<AccountState>(accountStatePath(uid)))?.disabled === true
}

/** Once, grants outlived both accounts, and assistants went on reading the clients of whoever was gone. */
const endOldGrants: Follower<Delegation> = {
  collection: delegationsCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (before || !after) return
    const { bossUid, bossEmail, assistantUid } = after
    if (!(await isDeleted(tx, bossUid)) && !(await isDeleted(tx, assistantUid))) return
    tx.delete([delegationsCollection, id])
    tx.delete([delegationMirrorsCollection, delegationMirrorDocId(bossEmail, assistantUid)])
  },
}

/** What was asked of him before the server marked it. */
const markOldQuestions: Follower<SecretariatRequest> = {
  collection: secretariatRequestsCollection,
  copyFormat: 1,
  async follow({ id, before, after }, tx) {
    if (!before && after?.status === 'open' && (await isDeleted(tx, after.bossUid)))
      tx.update([secretariatRequestsCollection, id], { notifyFailed: 'adviser_left' })
  },
}

export default job<Leaver>({
  followers: [noteLeaver, endOldGrants, markOldQuestions],
  async work(services) {
    const { documents, payload } = services
    const isBack = await documents.find(userPath(payload.uid))
    // A new colleague may have got his address.
    const heirs = await documents.ids(dataPath(usersCollection), [where('email', '==', payload.email)])
    if (!isBack && heirs.length === 0) await eraseWhatWaited(services, payload)
  },
})
